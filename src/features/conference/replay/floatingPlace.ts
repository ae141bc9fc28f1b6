import { clamp } from '#base/clamp.ts';

export interface Position {
  x: number;
  y: number;
}

/** Minimum distance between a floating video and the edges of the window. The header covers more of the upper edge. */
const margin = 12;
const marginAbove = 70;

const step = 16;

const steps: Record<string, Position | undefined> = {
  ArrowLeft: { x: -step, y: 0 },
  ArrowRight: { x: step, y: 0 },
  ArrowUp: { x: 0, y: -step },
  ArrowDown: { x: 0, y: step },
};

/** Returns the position after an arrow key was pressed on the video's handle, or undefined for other keys. */
export function placeAfterKey(key: string, { x, y }: Position): Position | undefined {
  const moved = steps[key];
  return moved && { x: x + moved.x, y: y + moved.y };
}

/** Returns the nearest position at which the whole frame is inside the window. */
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
