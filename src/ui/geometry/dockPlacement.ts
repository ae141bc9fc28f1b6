import { clamp } from '#base/clamp.ts';

export interface Point {
  left: number;
  top: number;
}

interface Size {
  width: number;
  height: number;
}

const sideMargin = 8;
const topMargin = 20;

/** Limits a value to a range. If the range is empty, returns `low`. */
const within = (value: number, low: number, high: number) => clamp(value, low, Math.max(low, high));

export const clampDockTop = (top: number, dockHeight: number, page: Size, bottomGap: number) =>
  within(top, topMargin, page.height - dockHeight - bottomGap);

/** Limits the position of a dragged button to the page, without the space at the bottom that must stay free. */
export const clampDock = (at: Point, dock: Size, page: Size, bottomGap: number): Point => ({
  left: within(at.left, sideMargin, page.width - dock.width - sideMargin),
  top: clampDockTop(at.top, dock.height, page, bottomGap),
});
