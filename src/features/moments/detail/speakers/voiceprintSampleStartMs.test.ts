/*
 * Checks that a voice sample is found by its speaker and by its words with whitespace evened out,
 * and that a sample of another moment or without words gives undefined.
 */
import { expect, test } from 'vitest';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { voiceprintSampleStartMs } from './voiceprintSampleStartMs.ts';

const line = (speaker_id: string, text: string, start_ms: number) =>
  ({ segment_id: `${start_ms}`, speaker_id, text, start_ms }) as EditableTranscriptSegment;
/**
 * Speaker a says the same words first, so a search that ignored the speaker would return 0 instead
 * of 4000.
 */
const segments = [
  line('a', 'Good  evening', 0),
  line('b', ' Good\nevening ', 4000),
  line('b', '', 9000),
];

test.each([
  ['the same words of the same speaker', { sample_text: 'Good evening' }, 4000],
  ['another moment', { sample_text: 'Good evening', moment_id: 8 }, undefined],
  ['a sample without words', { sample_text: ' \n' }, undefined],
])('searches the transcript for a voice sample: %s', (_, sample, start) => {
  const occurrence = { moment_id: 7, speaker_id: 'b', speaking_ms: 0, segment_count: 1, ...sample };
  expect(voiceprintSampleStartMs(occurrence, 7, segments)).toBe(start);
});
