/*
 * Draws the rail in layers: track, played part, ruler marks and finally the slider, so that the
 * slider covers the rest. The slider is 6 wide and centred on the played length, but clamped to
 * 0–254 so that it stays within the 260 units of the track.
 */
import { clamp } from '#base/clamp.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../shared/paint.ts';
import { Rail } from '../shared/Rail.tsx';

/**
 * Nine marks at 26, 52 and so on up to 234 divide the track into tenths; both ends stay unmarked.
 */
const ticks = Array.from({ length: 9 }, (_, index) => 26 * (index + 1));
const navy = paint('--ap-navy');
const chrome = paint('--ap-chrome-edge');

/** Draws the playback progress as a slider on a ruled track. */
export const AtompunkRail = ({ progress }: SkinSlots['player.rail']) => (
  <Rail className="ap-rail ap-outlined" progress={progress}>
    {(played) => (
      <>
        <rect
          y={6}
          width={260}
          height={6}
          fill={paint('--vl-panel')}
          stroke={navy}
          strokeWidth={2}
        />
        <rect y={6} width={played} height={6} fill={paint('--ap-orange')} />
        <path d={ticks.map((x) => `M${x} 2h1.4v4h-1.4Z`).join('')} fill={chrome} />
        <rect
          x={clamp(played - 3, 0, 254)}
          y={1}
          width={6}
          height={16}
          fill={chrome}
          stroke={navy}
          strokeWidth={2}
        />
      </>
    )}
  </Rail>
);
