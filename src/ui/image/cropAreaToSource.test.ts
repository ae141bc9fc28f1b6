/*
 * Compares crops given as x, y, width and height with the whole pixels expected.
 */
import { expect, test } from 'vitest';
import { cropAreaToSource } from './cropAreaToSource.ts';

// In the last row the corner stops at 199, 99, which leaves room for just one pixel.
test.each([
  [
    [10.4, 19.6, 50.5, 50.4],
    [10, 20, 51, 50],
  ],
  [
    [-3, -0.2, 300, 120],
    [0, 0, 200, 100],
  ],
  [
    [150, 60, 80, 80],
    [150, 60, 50, 40],
  ],
  [
    [400, 400, 0, 0],
    [199, 99, 1, 1],
  ],
])('limits the crop %j of an image of 200 × 100 pixels to %j', ([x, y, width, height], pixels) => {
  const source = cropAreaToSource({ x: x!, y: y!, width: width!, height: height! }, 200, 100);
  expect([source.x, source.y, source.width, source.height]).toEqual(pixels);
});
