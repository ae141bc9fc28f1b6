import { clamp } from '#base/clamp.ts';

export interface Position {
  x: number;
  y: number;
}

/** How far a floating frame stays from the edges of the window. */
const margin = 12;
const marginAbove = 70;

const step = 16;

const steps: Record<string, Position | undefined> = {
  ArrowLeft: { x: -step, y: 0 },
  ArrowRight: { x: step, y: 0 },
  ArrowUp: { x: 0, y: -step },
  ArrowDown: { x: 0, y: step },
};

/** Where a key on its handle moves the frame. */
export function placeAfterKey(key: string, { x, y }: Position): Position | undefined {
  const moved = steps[key];
  return moved && { x: x + moved.x, y: y + moved.y };
}

/** The nearest place at which all of the frame is seen. */
export function placeInWindow(
  { x, y }: Position,
  frame: { width: number; height: number },
  view: { innerWidth: number; innerHeight: number },
): Position {
  const furthest = (size: number, room: number, least: number) =>
    Math.max(least, room - size - margin);
  return {
    x: clamp(x, margin, furthest(frame.width, view.innerWidth, margin)),
    y: clamp(y, marginAbove, furthest(frame.height, view.innerHeight, marginAbove)),
  };
}
