import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';

/** Draws the playback progress as a neon tube that lights up. */
export const PinkRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="pk-rail"
    progress={progress}
    line="M4 9h252"
    ahead={{
      stroke: paint('--vl-line'),
      strokeOpacity: 0.4,
      strokeWidth: 5,
      strokeLinecap: 'round',
    }}
    played={{ stroke: paint('--vl-accent'), strokeWidth: 5, strokeLinecap: 'round' }}
  />
);
