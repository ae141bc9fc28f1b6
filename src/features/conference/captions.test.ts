/*
 * Pins down how transcript text is broken into subtitle lines and how those lines get their times.
 * The expected values follow from a line width of 48, where a Chinese character counts as 2, and
 * from an assumed 3000 ms for a text without a duration. A change to either number in the code
 * breaks these cases.
 */
import { expect, test } from 'vitest';
import { conferenceCaptionCues, wrapCaptionLines } from './captions.ts';

const words = 'The tide turns twice a day, and the harbour turns along with it.';

// In the first case the final “s” of “turns” would be the 49th letter, so the line goes back to
// the blank after 43. In the third, the only blank is at index 2, before the middle of the line,
// so the word itself is cut. The full stop may exceed the width because it closes a sentence.
test.each([
  [
    'at the last blank that fits',
    words,
    ['The tide turns twice a day, and the harbour', 'turns along with it.'],
  ],
  ['after 24 Chinese characters', '潮'.repeat(30), ['潮'.repeat(24), '潮'.repeat(6)]],
  [
    'within a word that leaves the line half empty',
    `to ${'a'.repeat(50)}`,
    [`to ${'a'.repeat(45)}`, 'aaaaa'],
  ],
  ['never before a full stop', `${'潮'.repeat(24)}。`, [`${'潮'.repeat(24)}。`]],
  ['not at all in a blank text', ' \n ', []],
])('breaks subtitles %s', (_, text, lines) => {
  expect(wrapCaptionLines(text)).toEqual(lines);
});

/**
 * Sets no `speaker_id`, so segments from this helper with the same start count as one speaker's,
 * and the later replaces the earlier.
 */
const segment = (segment_id: string, start_ms: number, text: string, duration_ms?: number) => ({
  segment_id,
  start_ms,
  text,
  duration_ms,
});

// The blank text at 2500 is dropped before the ends are worked out; otherwise “Second” would end
// there and not at 3000. “Third” has no duration and gets 5000 + 3000.
test('ends a subtitle when the next one begins, and uses the later of two texts with the same start', () => {
  const cues = conferenceCaptionCues([
    segment('c', 5000, 'Third'),
    segment('a', 1000, 'First', 9000),
    segment('b', 2000, 'Second, misheard', 1000),
    segment('b2', 2000, 'Second', 1000),
    segment('silence', 2500, ' '),
    segment('before', -1, 'Never'),
  ]);
  expect(cues).toEqual([
    { id: 'a-0', startMs: 1000, endMs: 2000, text: 'First' },
    { id: 'b2-0', startMs: 2000, endMs: 3000, text: 'Second' },
    { id: 'c-0', startMs: 5000, endMs: 8000, text: 'Third' },
  ]);
});

test('shows both texts when two speakers begin at the same time', () => {
  // The id doubles as the speaker's name, which the next line copies into `speaker_id` to keep the
  // two segments apart. Their 900 ms would last until 1900, but the start at 1500 cuts both.
  const at = (speaker_id: string) => ({ ...segment(speaker_id, 1000, `I am ${speaker_id}`, 900) });
  const both = [at('Ann'), at('Bob')].map((each) => ({ ...each, speaker_id: each.segment_id }));
  expect(conferenceCaptionCues([...both, segment('c', 1500, 'So')])).toMatchObject([
    { startMs: 1000, endMs: 1500, text: 'I am Ann' },
    { startMs: 1000, endMs: 1500, text: 'I am Bob' },
    { startMs: 1500, text: 'So' },
  ]);
});

// The 32 characters break into 24 and 8, so the first line gets 4000 × 24 / 32 = 3000 ms.
test('divides the time of a text among its lines by their length', () => {
  const [first, second] = conferenceCaptionCues([segment('a', 0, '潮'.repeat(32), 4000)]);
  expect([first!.endMs, second!.startMs, second!.endMs]).toEqual([3000, 3000, 4000]);
});
