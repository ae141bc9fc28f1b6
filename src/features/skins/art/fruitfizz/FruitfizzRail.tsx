/*
 * Turns the played length into a filled tube with a bubble at its end, built from three marks
 * painted from the widest to the smallest. Rail supplies that length to the function, which
 * rescales it because the tube is inset by 2 on each side.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../shared/paint.ts';
import { Rail } from '../shared/Rail.tsx';
import { RailMark } from '../shared/RailMark.tsx';

/**
 * Takes its opacity from a variable of its own, while the shine along the tube sets 0.6 for the
 * same colour.
 */
const glint = 'rgb(var(--fz-glass-hi) / var(--fz-glass-hi-a))';

/** Draws the playback progress as soda in a tube, with a bubble at the current position. */
export const FruitfizzRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="fz-rail" progress={progress}>
    {(played) => {
      // A played length of 130 gives 0.5. At 0 the Math.max calls still leave widths of 6 and 4; 6
      // is twice the corner radius of 3, so the start of the tube stays fully rounded.
      const share = played / 260;
      // Runs from 2 to 258, the ends of the tube: half played gives 2 + 128 = 130. The fill ends
      // at the same x, except where its minimum width applies.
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
          <RailMark x={x} y={9} width={11.2} color={paint('--fz-syrup')} />
          <RailMark x={x} y={9} width={8.8} color={paint('--fz-fizz')} />
          <RailMark x={x - 0.7} y={7.6} width={2.8} color={glint} />
        </>
      );
    }}
  </Rail>
);
