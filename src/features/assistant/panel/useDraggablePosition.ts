/*
 * Keeps the position of a panel that the user drags by a handle. Pressing the primary button
 * stores where in the panel the pointer took hold, each move derives a new position from that
 * grip, and releasing or cancelling ends the drag. Every stored position is limited to the
 * viewport, also when a size change is reported.
 */
import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { onSizeChange } from '#ui/geometry/layoutChanges.ts';

interface Position {
  left: number;
  top: number;
}

const margin = 8;

/**
 * For a window of 1200 and a panel of 440 pixels, `room` is 760, so values from 8 to 752 are
 * allowed. If the panel doesn't fit, the outer `Math.max` wins and its left or top edge stays
 * visible at 8.
 */
const within = (value: number, room: number) => Math.max(margin, Math.min(value, room - margin));

/** Returns the nearest position at which the panel is inside the page. */
const clampToViewport = ({ left, top }: Position, { offsetWidth, offsetHeight }: HTMLElement) => ({
  left: within(left, window.innerWidth - offsetWidth),
  top: within(top, window.innerHeight - offsetHeight),
});

/** Lets the user drag a panel over the page. Returns the handlers for the element by which the panel is dragged. */
export function useDraggablePosition(panel: RefObject<HTMLElement | null>, enabled: boolean) {
  const [position, setPosition] = useState<Position>();
  const grip = useRef<{ pointerId: number; x: number; y: number }>(undefined);

  const keepInside = useEffectEvent(() =>
    setPosition((current) => current && clampToViewport(current, panel.current!)),
  );
  useEffect(
    () => (enabled ? onSizeChange([panel.current!], () => keepInside()) : undefined),
    [enabled, panel],
  );

  function onPointerDown(event: PointerEvent) {
    const { button, target, pointerId, clientX, clientY, currentTarget } = event;
    if (!enabled || button !== 0) return;
    // Controls inside the handle keep their normal clicks and text selection.
    if ((target as Element).closest('button, a, input, textarea')) return;
    event.preventDefault();
    const { left, top } = panel.current!.getBoundingClientRect();
    grip.current = { pointerId, x: clientX - left, y: clientY - top };
    currentTarget.setPointerCapture(pointerId);
  }

  function onPointerMove({ pointerId, clientX, clientY }: PointerEvent) {
    const gripAt = grip.current;
    if (gripAt?.pointerId !== pointerId) return;
    const draggedTo = { left: clientX - gripAt.x, top: clientY - gripAt.y };
    setPosition(clampToViewport(draggedTo, panel.current!));
  }

  function release({ pointerId }: PointerEvent) {
    if (grip.current?.pointerId === pointerId) grip.current = undefined;
  }

  // While disabled, the position is only withheld, not forgotten, so it applies again when
  // dragging is enabled.
  return {
    position: enabled ? position : undefined,
    handlers: { onPointerDown, onPointerMove, onPointerUp: release, onPointerCancel: release },
  };
}
