const longestSide = 8192;
const mostPixels = 16_000_000;

/** How many pixels a picture gets for each of its layout: two, or as many as browsers can draw. */
export const pixelRatioOf = (width: number, height: number): number =>
  Math.min(2, longestSide / Math.max(width, height), Math.sqrt(mostPixels / (width * height)));
