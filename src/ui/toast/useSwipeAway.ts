import { useRef, type PointerEvent } from 'react';

/** How far an element must be pushed before it is removed, in pixels. */
const removalDistance = 45;

/** Lets the user push an element away with a finger, in any direction. */
export function useSwipeAway(onAway: () => void) {
  const start = useRef<{ x: number; y: number }>(undefined);
  const offsetOf = ({ clientX, clientY }: PointerEvent) =>
    start.current ? [clientX - start.current.x, clientY - start.current.y] : [0, 0];
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.pointerType !== 'mouse') start.current = { x: event.clientX, y: event.clientY };
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (!start.current) return;
      event.currentTarget.style.translate = offsetOf(event)
        .map((pixels) => `${pixels}px`)
        .join(' ');
    },
    onPointerUp(event: PointerEvent<HTMLElement>) {
      if (Math.hypot(...offsetOf(event)) > removalDistance) onAway();
      else event.currentTarget.style.translate = '';
      start.current = undefined;
    },
    onPointerCancel(event: PointerEvent<HTMLElement>) {
      event.currentTarget.style.translate = '';
      start.current = undefined;
    },
  };
}
