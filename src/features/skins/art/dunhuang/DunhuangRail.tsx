/*
 * Hands a straight line from x 2 to 258 to LineRail, which calls back with the x of the current
 * position. The line and the marks must share y 9.4. SVG paints in order, so the foil mark of
 * width 7.2 covers the middle of the cinnabar one of 9.6 and leaves its edge visible.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { LineRail } from '../shared/LineRail.tsx';
import { paint } from '../shared/paint.ts';
import { RailMark } from '../shared/RailMark.tsx';

const foil = paint('--dh-foil');
const gold = paint('--dh-gold');

/** Draws the playback progress as a line that is golden up to the current position. */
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
        <g opacity={0.6}>
          <RailMark x={2} y={9.4} width={4.4} color={gold} />
          <RailMark x={258} y={9.4} width={4.4} color={gold} />
        </g>
        <RailMark x={x} y={9.4} width={9.6} color={paint('--dh-cinnabar')} />
        <RailMark x={x} y={9.4} width={7.2} color={foil} />
      </>
    )}
  </LineRail>
);
