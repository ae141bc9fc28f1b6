import { expect, test } from 'vitest';
import { resamplePcm, toPcm16 } from './pcm.ts';

test.each<[string, number[], number, number, number[]]>([
  ['three become their mean', [0.3, 0.6, 0.9, -0.3, 0, 0.3], 48_000, 16_000, [0.6, 0]],
  ['what lies between two counts in parts', [1, 0, 0.5], 24_000, 16_000, [2 / 3, 1 / 3]],
  ['fewer are joined by lines', [0, 1], 8000, 16_000, [0, 0.5, 1, 1]],
  ['the same rate changes nothing', [2, -2], 16_000, 16_000, [2, -2]],
])('when the rate changes, %s', (_, samples, from, to, expected) => {
  const resampled = resamplePcm(Float32Array.from(samples), from, to);
  expect(resampled).toHaveLength(expected.length);
  expected.forEach((value, place) => expect(resampled[place]).toBeCloseTo(value));
});

test('a rate that is none is refused', () => {
  expect(() => resamplePcm(Float32Array.of(1), 0, 16_000)).toThrow('Invalid PCM sample rate');
});

test('samples become words of 16 bits', () => {
  const { buffer } = toPcm16(Float32Array.of(-1, 1, 1.5, 0.99999), 16_000);
  expect([...new Int16Array(buffer)]).toEqual([-32_768, 32_767, 32_767, 32_767]);
});
