import { clamp } from '#base/clamp.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Drawing } from '../shared/Drawing.tsx';
import { Paw } from './Paw.tsx';
import { pointOnTail, tailPath } from './tail.ts';

/** Draws the playback progress as a cat's tail, along which a paw moves. */
export function DoudouTailRail({ progress }: SkinSlots['player.rail']) {
  const played = clamp(progress, 0, 1);
  const { x, y } = pointOnTail(played);
  return (
    <span className="vl-tailrail" aria-hidden>
      <Drawing className="vl-tailrail__curve" box="260 18" preserveAspectRatio="none">
        <path className="vl-tailrail__bed" d={tailPath} />
        <path
          className="vl-tailrail__fill"
          d={tailPath}
          pathLength={1}
          // A round line end would be visible at the start, although nothing has been played.
          strokeLinecap={played > 0 ? 'round' : undefined}
          strokeDasharray={1}
          strokeDashoffset={1 - played}
        />
      </Drawing>
      <Drawing
        className="vl-tailrail__knob"
        style={{ left: `${(x / 260) * 100}%`, top: `${(y / 18) * 100}%` }}
      >
        <Paw />
      </Drawing>
    </span>
  );
}
