/*
 * Turns the progress that `Rail` hands over into a pixel-art bar, 260 units wide.
 */
import { clamp } from '#base/clamp.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Rail } from '../shared/Rail.tsx';

/** Draws the playback progress as a groove between two boards, which fills with gold. */
export const PixfarmRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="pf-rail" progress={progress}>
    {(played) => {
      // Whole units keep the end of the gold on the pixel grid.
      const filled = Math.round(played);
      // The handle is 6 wide and centred on the end of the gold. At 260, 260 - 3 = 257 is limited
      // to 254, so the handle still ends at 260.
      return (
        <g shapeRendering="crispEdges">
          <rect y={6} width={260} height={6} fill="var(--pixfarm-paper)" />
          <rect y={6} width={filled} height={6} fill="var(--pixfarm-gold)" />
          <path d="M0 4h260v2H0ZM0 12h260v2H0Z" fill="var(--pixfarm-wood-dark)" />
          <rect
            x={clamp(filled - 3, 0, 254)}
            y={2}
            width={6}
            height={14}
            fill="var(--pixfarm-wood-mid)"
          />
        </g>
      );
    }}
  </Rail>
);
