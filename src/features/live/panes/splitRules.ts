import { clamp } from '#base/clamp.ts';

/** All in pixels. */
export const dividerThickness = 12;
export const gripLength = 44;
const smallestPane = { columns: 280, rows: 144 };

/** Panes stand side by side, or one above the other. */
export type SplitLayout = keyof typeof smallestPane;

interface Extent {
  start: number;
  length: number;
}

/** The nearest share of the first pane that leaves room for both. */
export function clampFraction(fraction: number, length: number, layout: SplitLayout): number {
  const usable = Math.max(0, length - dividerThickness);
  if (usable === 0) return 0.5;
  const least = Math.min(smallestPane[layout], usable / 2) / usable;
  return clamp(fraction, least, 1 - least);
}

/** The share of the first pane when the divider is drawn to a place. */
export function fractionAt(position: number, { start, length }: Extent, layout: SplitLayout) {
  const usable = Math.max(0, length - dividerThickness);
  return clampFraction((position - start - dividerThickness / 2) / usable, length, layout);
}

/** Where the grip stands along the divider, and wholly on it. */
export function gripFractionAt(position: number, { start, length }: Extent): number {
  if (length <= gripLength) return 0.5;
  const end = gripLength / 2 / length;
  return clamp((position - start) / length, end, 1 - end);
}
