import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';

const mark = paint('--ik-mark');

/** A brush stroke that darkens as the player moves on. */
export const InkRail = ({ progress }: SkinSlots['player.rail']) => (
  <LineRail
    className="ik-rail"
    progress={progress}
    line="M2 9.6c30-1.6 52-1 84-.3s60 1.3 90 .2 56-1.2 82-.3"
    ahead={{ stroke: mark, strokeWidth: 2.4, strokeOpacity: 0.24, strokeLinecap: 'round' }}
    played={{ className: 'ik-brushed', stroke: mark, strokeWidth: 3.4, strokeLinecap: 'round' }}
  >
    {(x) => (
      <ellipse
        className="ik-brushed"
        cx={x}
        cy={9.2}
        rx={3.2}
        ry={5.4}
        fill={paint('--ik-cinnabar')}
      />
    )}
  </LineRail>
);
