/*
 * Keeps the places of the divider and its grip as fractions, and changes them by pointer or arrow
 * key. A drag begins in `onPointerDown`, continues in `onPointerMove` and ends in `finishDrag`;
 * the ref they share holds the pointer that started it. Every change is measured against the
 * element in `containerRef`.
 */
import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { clampFraction, fractionAt, gripFractionAt } from './splitRules.ts';

const keySteps = {
  columns: { ArrowLeft: -0.1, ArrowRight: 0.1 },
  rows: { ArrowUp: -0.1, ArrowDown: 0.1 },
};

/** A drag of the grip. `x` and `y` are the distance between the pointer and the middle of the grip, in pixels. */
interface Drag {
  id: number;
  x: number;
  y: number;
}

/**
 * Manages the divider between two panes. The returned handlers belong to the panes' container, the divider and its
 * grip.
 */
export function useLiveSplit(startFraction = 0.5) {
  const desktop = useTabletOrWider();
  const layout = desktop ? 'columns' : 'rows';
  const [fraction, setFraction] = useState(startFraction);
  const [gripFraction, setGripFraction] = useState(0.5);
  const containerRef = useRef<HTMLDivElement>(null);
  const drag = useRef<Drag>(undefined);

  function onPointerDown(event: PointerEvent<HTMLElement>): void {
    const grip = event.currentTarget.querySelector('[role="separator"]');
    if (event.button !== 0 || !grip) return;
    const { left, top, width, height } = grip.getBoundingClientRect();
    // The distance is subtracted from later positions, so the grip doesn't jump to the pointer
    // when a drag begins.
    drag.current = {
      id: event.pointerId,
      x: event.clientX - left - width / 2,
      y: event.clientY - top - height / 2,
    };
    event.currentTarget.setPointerCapture?.(event.pointerId);
  }

  function onPointerMove(event: PointerEvent<HTMLElement>): void {
    const { current: started } = drag;
    const box = containerRef.current?.getBoundingClientRect();
    // Without a drag the id is undefined, so hovering and other fingers change nothing.
    if (started?.id !== event.pointerId || !box) return;
    const across = { position: event.clientX - started.x, start: box.left, length: box.width };
    const down = { position: event.clientY - started.y, start: box.top, length: box.height };
    // One axis moves the divider, the other moves the grip along it.
    const [split, grip] = desktop ? [across, down] : [down, across];
    setFraction(fractionAt(split.position, split, layout));
    setGripFraction(gripFractionAt(grip.position, grip));
  }

  function finishDrag(event: PointerEvent<HTMLElement>): void {
    if (drag.current?.id !== event.pointerId) return;
    // Applies the last position. This must come before the drag is cleared, because
    // `onPointerMove` ignores events without one.
    onPointerMove(event);
    drag.current = undefined;
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const step = (keySteps[layout] as Record<string, number>)[event.key];
    if (step === undefined) return;
    event.preventDefault();
    const box = containerRef.current?.getBoundingClientRect();
    // Without a container the length is 0, and `clampFraction` then returns 0.5.
    const length = (desktop ? box?.width : box?.height) ?? 0;
    setFraction(clampFraction(fraction + step, length, layout));
  }

  return {
    desktop,
    fraction,
    gripFraction,
    containerRef,
    onPointerDown,
    onPointerMove,
    finishDrag,
    onKeyDown,
  };
}

export type LiveSplit = ReturnType<typeof useLiveSplit>;
