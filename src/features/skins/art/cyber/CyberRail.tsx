/*
 * Paints a track, its played part, a scale and a playhead, in that order. The playhead is 2 wide
 * and the track 260, so its left edge is clamped to 258: at played = 260 it would otherwise start
 * at 259 and stick out.
 */
import { clamp } from '#base/clamp.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../shared/paint.ts';
import { Rail } from '../shared/Rail.tsx';

/**
 * Gives 0, 20, 40 and so on up to 240.
 */
const ticks = Array.from({ length: 13 }, (_, index) => index * 20);

/** Draws the playback progress on a ruled scale with a playhead. */
export const CyberRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="cy-rail" progress={progress}>
    {(played) => (
      <>
        <rect y={7} width={260} height={4} fill={paint('--vl-line', 0.22)} />
        <rect y={7} width={played} height={4} fill={paint('--vl-accent')} />
        <path d={ticks.map((x) => `M${x} 3h1v3h-1Z`).join('')} fill={paint('--vl-faint', 0.5)} />
        <rect x={clamp(played - 1, 0, 258)} y={1} width={2} height={16} fill={paint('--cy-cyan')} />
      </>
    )}
  </Rail>
);
