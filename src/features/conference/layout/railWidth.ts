import { clamp } from '#base/clamp.ts';

/** Width of the reading column as a fraction of the whole, until the user moves the divider. */
export const defaultRail = 3 / 7;

/** Minimum widths of the two columns in pixels. */
const minMedia = 360;
const minRail = 280;

interface RailWidth {
  min: number;
  max: number;
  rail: number;
}

/** Returns the width of the reading column and its limits, in pixels. In a narrow container, both columns get half. */
export function railWidth(width: number, ratio = defaultRail): RailWidth {
  const min = Math.min(minRail, width / 2);
  const max = Math.max(min, width - minMedia);
  return { min, max, rail: clamp(ratio * width, min, max) };
}
