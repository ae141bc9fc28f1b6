const longestSide = 8192;
const mostPixels = 16_000_000;

/**
 * Returns the number of image pixels per CSS pixel. The result is 2, or less if the image would be too large for
 * browsers.
 */
export const pixelRatioOf = (width: number, height: number): number =>
  Math.min(2, longestSide / Math.max(width, height), Math.sqrt(mostPixels / (width * height)));
