import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';
import { RailMark } from '../shared/RailMark.tsx';

const gold = paint('--ve-gold');

/** Draws the playback progress as a wavy line that is golden up to the current position. */
export const VelisseRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="ve-rail"
    progress={progress}
    line="M2 9.4c16-2.7 32-2.7 48 0s32 2.7 48 0 40-2.7 60 0 36 2.7 52 0 32-2.7 48 0"
    ahead={{
      stroke: paint('--ve-ink'),
      strokeWidth: 2,
      strokeOpacity: 0.28,
      strokeLinecap: 'round',
    }}
    played={{ stroke: gold, strokeWidth: 3, strokeLinecap: 'round' }}
  >
    {(x) => <RailMark x={x} y={9.4} width={6.8} height={10} color={gold} />}
  </LineRail>
);
