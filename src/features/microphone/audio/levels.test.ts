/*
 * Checks the ends and the middle of the meter's scale, and the limits that samples get when they
 * become 16-bit numbers.
 */
import { expect, test } from 'vitest';
import { audioLevelFromRms, audioLevelFromSamples } from './levels.ts';
import { floatToPcm16 } from './pcm16.ts';

test.each([
  [0.008, 0],
  [0.094, 0.5],
  [0.18, 1],
  [4, 1],
  [Number.NaN, 0],
])('a root mean square of %f has the level %f', (rms, level) => {
  expect(audioLevelFromRms(rms)).toBeCloseTo(level);
});

test('an array without samples has the level 0', () => {
  // The mean is 0 / 0 here, so this passes only because NaN counts as 0.
  expect(audioLevelFromSamples(new Float32Array())).toBe(0);
});

test('limits samples to 16 bits', () => {
  const { buffer } = floatToPcm16(Float32Array.of(-1, 1, 1.5, -0.5, 0));
  expect([...new Int16Array(buffer)]).toEqual([-32_768, 32_767, 32_767, -16_384, 0]);
});
