import { clamp } from '#base/clamp.ts';

/** These sizes are in pixels. */
export const dividerThickness = 12;
export const gripLength = 44;
const smallestPane = { columns: 280, rows: 144 };

/** `columns` are side by side, `rows` are one above the other. */
export type SplitLayout = keyof typeof smallestPane;

interface Extent {
  start: number;
  length: number;
}

/** Returns the nearest fraction for the first pane that leaves both panes their minimum size. */
export function clampFraction(fraction: number, length: number, layout: SplitLayout): number {
  const usable = Math.max(0, length - dividerThickness);
  if (usable === 0) return 0.5;
  const least = Math.min(smallestPane[layout], usable / 2) / usable;
  return clamp(fraction, least, 1 - least);
}

/** Returns the fraction for the first pane if the divider is moved to a position. */
export function fractionAt(position: number, { start, length }: Extent, layout: SplitLayout) {
  const usable = Math.max(0, length - dividerThickness);
  return clampFraction((position - start - dividerThickness / 2) / usable, length, layout);
}

/** Returns the position of the grip along the divider as a fraction. The whole grip stays on the divider. */
export function gripFractionAt(position: number, { start, length }: Extent): number {
  if (length <= gripLength) return 0.5;
  const end = gripLength / 2 / length;
  return clamp((position - start) / length, end, 1 - end);
}
