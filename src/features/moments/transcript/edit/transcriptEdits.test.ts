/*
 * Checks how edited transcript text becomes a list of edits, either by comparing editor rows with
 * stored segments or by cutting one long text into pieces. The expected arrays also fix the order
 * of the edits, because an insert is placed relative to the line above it.
 */
import { expect, test } from 'vitest';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { diffTranscriptRows } from './diffTranscriptRows.ts';
import { sourceTextEdits, splitSourceText } from './sourceTextEdits.ts';

const segments = ['a', 'b', 'c'].map((segment_id): EditableTranscriptSegment => ({
  segment_id,
  text: segment_id.toUpperCase(),
  start_ms: 0,
  origin: 'generated',
}));
const old = (id: string, text = id.toUpperCase()) => ({ key: id, segment_id: id, text });
const added = (text: string) => ({ key: `new-${text}`, text });
const insert = (text: string, after_segment_id?: string) => ({
  kind: 'upsert',
  text,
  after_segment_id,
});

test('inserts new lines in the right order after the line above', () => {
  const rows = [added('0'), old('a'), added('1'), added('2'), old('c', 'changed'), added('3')];
  // Inserts below the same line are sent last first: 2 goes below a, then 1 goes between them,
  // which gives a, 1, 2.
  expect(diffTranscriptRows(segments, rows)).toEqual([
    { kind: 'delete', segment_id: 'b' },
    { kind: 'upsert', segment_id: 'c', text: 'changed' },
    insert('0'),
    insert('2', 'a'),
    insert('1', 'a'),
    insert('3', 'c'),
  ]);
  expect(diffTranscriptRows(segments, [old('a'), old('b'), old('c')])).toEqual([]);
});

// Lengths count UTF-16 units. In the last case the emoji takes units 8 and 9, so a cut at 8 would
// halve it, and the piece ends after 7.
test.each([
  ['between paragraphs', 'one\n\ntwo\nthree', 8, ['one', 'two', 'three']],
  ['between lines', 'one\ntwo three', 8, ['one', 'two thre', 'e']],
  ['never inside a character', '1234567😀8', 8, ['1234567', '😀8']],
])('splits a long text %s', (_where, text, limit, pieces) => {
  expect(splitSourceText(` ${text}\n`, limit)).toEqual(pieces);
});

test('replaces a whole transcript by a text, and keeps its pieces in order', () => {
  const [one, two, three] = ['1', '2', '3'].map((digit) => digit.repeat(60_000)) as [
    string,
    string,
    string,
  ];
  expect(sourceTextEdits(segments, [one, two, three].join('\n\n'))).toEqual([
    { kind: 'upsert', segment_id: 'a', text: one },
    { kind: 'delete', segment_id: 'b' },
    { kind: 'delete', segment_id: 'c' },
    insert(three, 'a'),
    insert(two, 'a'),
  ]);
  // A blank text yields no edits, and not the deletion of all segments.
  expect(sourceTextEdits(segments, ' \n')).toEqual([]);
});
