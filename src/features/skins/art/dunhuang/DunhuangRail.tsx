import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';

const foil = paint('--dh-foil');
const gold = paint('--dh-gold');

/** A line between two studs, gilded as far as the player has come. */
export const DunhuangRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="dh-rail"
    progress={progress}
    line="M2 9.4h256"
    ahead={{ stroke: gold, strokeWidth: 2, strokeOpacity: 0.28 }}
    played={{ stroke: foil, strokeWidth: 3.2 }}
  >
    {(x) => (
      <>
        <g fill={gold} opacity={0.6}>
          <circle cx={2} cy={9.4} r={2.2} />
          <circle cx={258} cy={9.4} r={2.2} />
        </g>
        <circle
          cx={x}
          cy={9.4}
          r={4.2}
          fill={foil}
          stroke={paint('--dh-cinnabar')}
          strokeWidth={1.2}
        />
      </>
    )}
  </LineRail>
);
