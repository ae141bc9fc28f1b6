/*
 * Checks the functions that maintain the list of transcript lines: adding a finished line,
 * replacing revised ones and dropping an interrupted fragment. The cases compare only the texts,
 * in order.
 */
import { expect, test } from 'vitest';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import {
  appendFinalTranscriptSegment,
  applyTranscriptRevision,
  withoutFragmentOf,
} from './transcriptLines.ts';

/**
 * The text doubles as the id. Without a `segment_id`, a revision can't replace the line.
 */
const line = (text: string, segment_id?: string): LiveTranscriptSegment => ({
  id: text,
  segment_id,
  text,
  translations: [],
});

const textsOf = (lines: LiveTranscriptSegment[]) => lines.map(({ text }) => text);

// A line of nothing but marks adds no line of its own. In the last case no earlier line can take
// the full stop, so it stays.
test.each([
  [['Good morning'], 'all', ['Good morning', 'all']],
  [['早上好'], '，我们开始', ['早上好，', '我们开始']],
  [['Good morning'], '.', ['Good morning.']],
  [[], '. So', ['. So']],
])('appends to %j the line %j', (before, text, after) => {
  const lines = before.map((each) => line(each));
  expect(textsOf(appendFinalTranscriptSegment(lines, line(text)))).toEqual(after);
});

// The new line goes where the first replaced line, b, was, and d is then filtered out of the rest.
test.each([
  [
    ['b', 'd'],
    ['a', 'new', 'c', 'e'],
  ],
  [['unseen'], ['a', 'b', 'c', 'd', 'e']],
])('replaces the lines %j, which gives %j', (replaced, after) => {
  const lines = ['a', 'b', 'c', 'd', 'e'].map((id) => line(id, id));
  expect(textsOf(applyTranscriptRevision(lines, replaced, [line('new', 'new')]))).toEqual(after);
});

// The fragment starts at 4000. A line from 4000 on repeats it, but one from 7000 on leaves it in
// place.
test.each([
  ['the whole sentence arrives', 4000, ['Welcome']],
  ['another sentence begins', 7000, ['Welcome', 'Let us st']],
])('handles an interrupted line when %s', (_, start_ms, left) => {
  const broken = { ...line('Let us st'), start_ms: 4000, partial: true };
  const next = { ...line('Let us start'), start_ms };
  expect(textsOf(withoutFragmentOf([line('Welcome'), broken], next))).toEqual(left);
});
