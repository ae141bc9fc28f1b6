/*
 * Checks how PCM samples change their rate and become 16-bit words, including clamping and
 * rounding at the ends of the range.
 */
import { expect, test } from 'vitest';
import { resamplePcm, toPcm16 } from './pcm.ts';

// In the second case each result covers 1.5 input samples, so the middle sample counts half in
// both: 1 / 1.5 and 0.5 / 1.5.
test.each<[string, number[], number, number, number[]]>([
  ['averages three samples', [0.3, 0.6, 0.9, -0.3, 0, 0.3], 48_000, 16_000, [0.6, 0]],
  ['splits a sample between two averages', [1, 0, 0.5], 24_000, 16_000, [2 / 3, 1 / 3]],
  ['interpolates between samples', [0, 1], 8000, 16_000, [0, 0.5, 1, 1]],
  ['keeps the samples at the same rate', [2, -2], 16_000, 16_000, [2, -2]],
])('changes the sample rate: %s', (_, samples, from, to, expected) => {
  const resampled = resamplePcm(Float32Array.from(samples), from, to);
  expect(resampled).toHaveLength(expected.length);
  expected.forEach((value, index) => expect(resampled[index]).toBeCloseTo(value));
});

test('rejects an invalid sample rate', () => {
  expect(() => resamplePcm(Float32Array.of(1), 0, 16_000)).toThrow('Invalid PCM sample rate');
});

test('converts samples to 16 bits', () => {
  // 1.5 is clamped to 1, and 0.99999 * 32,767 rounds up to 32,767.
  const { buffer } = toPcm16(Float32Array.of(-1, 1, 1.5, 0.99999), 16_000);
  expect([...new Int16Array(buffer)]).toEqual([-32_768, 32_767, 32_767, 32_767]);
});
