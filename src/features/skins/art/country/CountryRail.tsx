import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';
import { RailMark } from '../shared/RailMark.tsx';

/** Draws the playback progress as a growing tendril with a blossom at its tip. */
export const CountryRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="cs-rail"
    progress={progress}
    line="M3 9.4c22-2.4 42 1.6 64 .4s42-2.2 64-.6 42 1.8 64 .2 40-1.4 62 0"
    inset={3}
    ahead={{
      stroke: paint('--cs-line-soft'),
      strokeOpacity: 0.5,
      strokeWidth: 2,
      strokeLinecap: 'round',
    }}
    played={{ stroke: paint('--cs-mint'), strokeWidth: 3, strokeLinecap: 'round' }}
  >
    {(x) => (
      <>
        <RailMark x={x} y={9.4} width={8.8} color={paint('--vl-accent')} />
        <RailMark x={x} y={9.4} width={3.6} color={paint('--cs-butter')} />
      </>
    )}
  </LineRail>
);
