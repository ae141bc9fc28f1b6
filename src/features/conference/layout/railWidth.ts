import { clamp } from '#base/clamp.ts';

/** What the reading column takes of the whole, until the reader moves the divider. */
export const defaultRail = 3 / 7;

/** In pixels. */
const leastMedia = 360;
const leastRail = 280;

interface RailWidth {
  min: number;
  max: number;
  rail: number;
}

/** How wide the reading column is and may be. In a narrow container it leaves half to the picture. */
export function railWidth(width: number, ratio = defaultRail): RailWidth {
  const min = Math.min(leastRail, width / 2);
  const max = Math.max(min, width - leastMedia);
  return { min, max, rail: clamp(ratio * width, min, max) };
}
