/*
 * Checks the small rules behind the record page: the width of the chat, fallback titles, links,
 * texts between separators, and the choice of recent moments. The functions are called directly
 * with plain values, so nothing is rendered. Only the last test depends on the date, and it
 * replaces the clock while it runs.
 */
import { expect, test, vi } from 'vitest';
import type { Moment } from '#models/moments/moment.ts';
import { cleanMetaTexts } from './cleanMetaTexts.ts';
import {
  fallbackMomentTitle,
  shortenFileName,
} from '#features/moments/compose/fallbackMomentTitle.ts';
import { homeChatWidth } from './homeChatWidth.ts';
import { homeRecentMoments } from './homeRecentMoments.ts';
import { isHttpUrl } from '#base/isHttpUrl.ts';

// By default, 1400 gives 0.32 * 1400 = 448, limited to 420, and 1000 gives 320, raised to 340. At
// 900, the page leaves only 300 for the chat, so the minimum of 320 wins over 340.
test.each([
  [1400, undefined, 420],
  [1000, undefined, 340],
  [900, undefined, 320],
  [1500, 700, 640],
  [1500, 100, 320],
])(
  'on a page of %i pixels, a chat with the chosen width %s is %i pixels wide',
  (home, stored, width) => {
    expect(homeChatWidth(home, stored)).toBe(width);
  },
);

test('names a moment after the first words of its text, or after its file or link', () => {
  expect(fallbackMomentTitle('  Who brings\n\nthe cake on Friday?', 'a.txt', '')).toBe(
    'Who brings the cake on',
  );
  expect(fallbackMomentTitle(' ', `${'n'.repeat(32)}.pdf`, '')).toBe(`${'n'.repeat(19)}….pdf`);
  expect(fallbackMomentTitle('', `https://${'x'.repeat(40)}`, '')).toBe(`${'x'.repeat(23)}…`);
});

test('never splits a character when it shortens a name', () => {
  const korean = '회의록'.repeat(8);
  // The file name arrives with its syllables decomposed, but the expected title counts composed
  // ones: 19 syllables, the ellipsis and the extension make 24 characters.
  expect(fallbackMomentTitle('', `${korean}.m4a`.normalize('NFD'), '')).toBe(
    `${korean.slice(0, 19)}….m4a`,
  );
  expect(fallbackMomentTitle(`${'a'.repeat(23)}🎂🎂`, '', '')).toBe('a'.repeat(23));
  expect(shortenFileName(`${'a'.repeat(18)}🎂${'b'.repeat(20)}.pdf`, 24)).toBe(
    `${'a'.repeat(18)}….pdf`,
  );
});

test.each([
  [' https://example.com ', true],
  ['example.com', false],
  ['ftp://example.com', false],
  ['https://', false],
])('%j is the URL of a web page: %s', (text, expected) => {
  expect(isHttpUrl(text)).toBe(expected);
});

test('removes separators around texts, and texts that contain nothing else', () => {
  expect(cleanMetaTexts(['· March 5 |', ' • ', undefined])).toEqual(['March 5']);
});

test('returns only moments with a summary, those of the last seven days first', () => {
  // This is a Sunday, six days after `lastMonday`.
  vi.useFakeTimers({ now: new Date(2026, 2, 8, 12) });
  const moment = (id: number, day: number, rest: Partial<Moment> = {}) =>
    ({
      id,
      status: 'done',
      summary: 'Told in short',
      occurred_at: new Date(2026, 1, day, 9).toISOString(),
      ...rest,
    }) as Moment;
  // February 2026 has 28 days, so day 30 of that month becomes March 2.
  const lastMonday = 28 + 2;
  const moments = [
    moment(1, 20),
    moment(2, lastMonday),
    moment(3, lastMonday, { summary: ' ' }),
    moment(4, lastMonday, { status: 'processing' }),
    moment(5, lastMonday),
    moment(6, lastMonday - 1),
  ];
  // Moment 6 is seven days and three hours old, so it counts as older and stays behind 1, in the
  // order of the input. Moment 5 is left out because its id is a key of the jobs, even with an
  // undefined value.
  expect(homeRecentMoments(moments, { 5: undefined }).map(({ id }) => id)).toEqual([2, 1, 6]);
  vi.useRealTimers();
});
