/*
 * Checks how names get their tones and how colours are darkened, with plain numbers and no page.
 * The palette is computed from the people's colours in the style sources, and each assignment
 * starts from the names and tones passed to it. The expected tones therefore depend on the hash of
 * a name, the order of the names and the distances between colours.
 */
import { describe, expect, test } from 'vitest';
import { adjustForContrast, contrastRatio, white, type Rgb } from './color.ts';
import { assignDistinctTones, personToneClass, personToneIndex } from './personTones.ts';
import { people } from '#ui/styles/palettes/people.ts';

/**
 * Averages both ends of each gradient, as `writeTone` does, but without adjusting the contrast
 * first.
 */
const midpoints = Array.from({ length: 20 }, (_, index) => {
  const [category, start] = [
    people[`--vl-cat-${index + 1}`],
    people[`--vl-cat-start-${index + 1}`],
  ];
  const [end, from] = [category, start].map((text) => text!.split(' ').map(Number));
  return end!.map((channel, position) => (channel + from![position]!) / 2) as unknown as Rgb;
});

describe('colours for people', () => {
  test.each([
    ['', 1],
    ['a', 18],
    ['u', 18],
    ['abc', 15],
  ])('the name "%s" alone gives tone %i', (name, tone) => {
    // The character code of "a" is 97, and 97 % 20 + 1 = 18. The code of "u" is 117, which gives
    // 18 too.
    expect(personToneIndex(name)).toBe(tone);
    expect(personToneClass(name)).toBe(`vl-tone--c${tone}`);
  });

  test('gives people who are shown together different tones, and lets known people keep their tone', () => {
    expect([...assignDistinctTones(['  a ', 'a', ''], midpoints)]).toEqual([['a', 18]]);
    const names = Array.from({ length: 21 }, (_, index) => `person ${index}`);
    const tones = assignDistinctTones(names, midpoints);
    expect(new Set([...tones.values()].slice(0, 20)).size).toBe(20);
    // Only the last 19 tones are avoided. For the 21st name these are the tones of persons 1 to
    // 19, which leaves just that of person 0.
    expect(tones.get('person 20')).toBe(tones.get('person 0'));
    const later = assignDistinctTones(['new'], midpoints, new Map([...tones].slice(0, 19)));
    expect(later.get('person 3')).toBe(tones.get('person 3'));
    expect(later.get('new')).toBe(tones.get('person 19'));
  });

  test.each([
    ['19 colours', midpoints.slice(1)],
    ['a channel of 256', [[256, 0, 0] as const, ...midpoints.slice(1)]],
    ['a channel that is no number', [[Number.NaN, 0, 0] as const, ...midpoints.slice(1)]],
  ])('throws an error for a palette with %s', (_, palette) => {
    expect(() => assignDistinctTones(['a'], palette)).toThrow(
      '人物色板必须包含 20 个有效 RGB 色值',
    );
  });
});

test.each([
  [3, 147.9],
  [4.5, 117.3],
])('darkens white on white until the contrast is %d', (target, channel) => {
  // 147.9 is 58% of 255 and has a contrast of about 3.04 with white. 117.3 is 46% and has about
  // 4.59.
  expect(adjustForContrast(white, [white], target)).toEqual([channel, channel, channel]);
  expect(contrastRatio([0, 0, 0], white)).toBeCloseTo(21);
});
