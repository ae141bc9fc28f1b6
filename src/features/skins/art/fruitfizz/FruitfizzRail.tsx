import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../shared/paint.ts';
import { Rail } from '../shared/Rail.tsx';

const glint = 'rgb(var(--fz-glass-hi) / var(--fz-glass-hi-a))';

/** Soda in a tube, with a bubble where the player stands. */
export const FruitfizzRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="fz-rail" progress={progress}>
    {(played) => {
      const share = played / 260;
      const x = 2 + 256 * share;
      return (
        <>
          <rect x={2} y={6} width={256} height={6} rx={3} fill={paint('--fz-fizz', 0.28)} />
          <rect
            x={2}
            y={6}
            width={Math.max(256 * share, 6)}
            height={6}
            rx={3}
            fill={paint('--fz-watermelon')}
          />
          <rect
            x={4}
            y={7}
            width={Math.max(252 * share, 4)}
            height={1.6}
            rx={0.8}
            fill={paint('--fz-glass-hi', 0.6)}
          />
          <circle
            cx={x}
            cy={9}
            r={5}
            fill={paint('--fz-fizz')}
            stroke={paint('--fz-syrup')}
            strokeWidth={1.2}
          />
          <circle cx={x - 1.4} cy={7.6} r={1.4} fill={glint} />
        </>
      );
    }}
  </Rail>
);
