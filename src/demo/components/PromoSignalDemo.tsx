/*
 * Drives a dot from the shared promoSignal object, which the handlers change in place. Pointer
 * position and pulse go straight to the dot's style through draw, without a React render, while
 * the two sliders also copy the signal into state to refresh the page.
 */
import { type PointerEvent, useRef, useState } from 'react';
import { Range } from '#ui/common/Range.tsx';
import { phaseIndex, promoPhases, promoSignal } from '../promoSignal.ts';

/** Shows the values of `promoSignal` as a dot. The dot follows the pointer, and pulses after a click. */
export function PromoSignalDemo() {
  const dot = useRef<HTMLSpanElement>(null);
  const frame = useRef(0);
  // A copy, because React skips the update when it is given the same object again.
  const [{ progress, intensity }, setShares] = useState(() => ({ ...promoSignal }));

  // Redraws itself each frame while a pulse lasts and stops at 0. After unmounting, the ref is
  // null, so a pending frame ends at the first check.
  function draw(): void {
    if (!dot.current) return;
    const { pointer } = promoSignal;
    const pulse = promoSignal.pulseAt();
    Object.assign(dot.current.style, {
      left: `${pointer.x * 100}%`,
      top: `${pointer.y * 100}%`,
      scale: 1 + pulse,
    });
    // Drops a frame that is already waiting, so pointer moves during a pulse do not start a second
    // loop.
    cancelAnimationFrame(frame.current);
    if (pulse > 0) frame.current = requestAnimationFrame(draw);
  }
  function follow({ currentTarget, nativeEvent }: PointerEvent): void {
    // Turns pixels into a share of the width: 80 of 320 gives 0.25, drawn as left 25%. The dot
    // ignores pointer events, so the offset is measured from the button.
    promoSignal.pointer.x = nativeEvent.offsetX / currentTarget.clientWidth;
    promoSignal.pointer.y = nativeEvent.offsetY / currentTarget.clientHeight;
    draw();
  }
  // Opacity runs from 0.2 at intensity 0 to 1 at intensity 1. React sets only that property, so a
  // render leaves the position written by draw alone.
  return (
    <div className="grid w-80 max-w-full gap-3">
      <button
        type="button"
        aria-label="pulse"
        className="vl-card relative h-32 overflow-hidden"
        onPointerMove={follow}
        onClick={() => {
          promoSignal.pulse();
          draw();
        }}
      >
        <span
          ref={dot}
          style={{ opacity: 0.2 + intensity * 0.8 }}
          className="pointer-events-none absolute top-1/2 left-1/2 size-8 -translate-1/2 rounded-full bg-accent"
        />
      </button>
      {Object.entries({ progress, intensity }).map(([name, value]) => (
        <label key={name} className="grid grid-cols-[5rem_1fr] items-center font-mono text-xs">
          {name}
          <Range
            max={1}
            step={0.005}
            value={value}
            onChange={({ target }) => {
              Object.assign(promoSignal, { [name]: Number(target.value) });
              // This render also refreshes the phase text, which reads promoSignal directly.
              setShares({ ...promoSignal });
            }}
          />
        </label>
      ))}
      <output className="font-mono text-xs text-muted">
        {`${phaseIndex(promoSignal.phase) + 1}/${promoPhases.length} ${promoSignal.phase}`}
      </output>
    </div>
  );
}
