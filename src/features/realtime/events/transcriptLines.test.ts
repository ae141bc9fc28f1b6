/*
 * Checks the pure functions that add and revise finished transcript lines, the choice of a speaker
 * key, and the point at which transcription counts as stalled. Lines are compared by their texts
 * alone.
 */
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { SpeakerSubject, TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import { RealtimeAudioProgress } from './audioProgress.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { realtimeSpeakerKey } from './speakerKey.ts';
import { appendFinalTranscriptSegment, applyTranscriptRevision } from './transcriptLines.ts';

const line = (text: string, segment_id?: string): LiveTranscriptSegment => ({
  id: text,
  segment_id,
  text,
  translations: [],
});

const textsOf = (lines: LiveTranscriptSegment[]) => lines.map(({ text }) => text);

// A leading mark moves to the line before, and the rest stays a line of its own. A lone '.' leaves
// no rest, so no line is added; without an earlier line, '. So' stays whole.
test.each([
  [['Good morning'], 'all', ['Good morning', 'all']],
  [['早上好'], '，我们开始', ['早上好，', '我们开始']],
  [['Good morning'], '.', ['Good morning.']],
  [[], '. So', ['. So']],
])('after %j comes %j', (before, text, after) => {
  const lines = before.map((each) => line(each));
  expect(textsOf(appendFinalTranscriptSegment(lines, line(text)))).toEqual(after);
});

// The first match, b at index 1, sets the place of the new line; d is dropped and c stays. An
// unknown id matches nothing, so the new line is discarded too.
test.each([
  [
    ['b', 'd'],
    ['a', 'new', 'c', 'e'],
  ],
  [['unseen'], ['a', 'b', 'c', 'd', 'e']],
])('a revision of %j leaves %j', (replaced, after) => {
  const lines = ['a', 'b', 'c', 'd', 'e'].map((id) => line(id, id));
  expect(textsOf(applyTranscriptRevision(lines, replaced, [line('new', 'new')]))).toEqual(after);
});

const matched = { outcome: { case: 'matched' as const, value: { featureId: '7' } } };

test.each([
  ['relation:5', { relationId: '5', voiceprintResolution: matched, speakerId: '1' }],
  ['subject:self', { subject: SpeakerSubject.SELF, speakerId: '1' }],
  ['voiceprint:7', { voiceprintResolution: matched, speakerId: '1' }],
  ['session:s:speaker:1', { speakerId: ' 1 ' }],
  [undefined, {}],
])('a speaker is known as %s', (key, speaker) => {
  expect(realtimeSpeakerKey('s', create(TranscriptSpeakerSchema, speaker))).toBe(key);
});

test('the service has stalled when it is far behind and gets no further', () => {
  const progress = new RealtimeAudioProgress();
  progress.reset(0);
  progress.observe('audio', 5000, 1000);
  progress.observe('transcript', 4000, 9000);
  // The limit is exact in both arguments: 15,001 with 16,000 is stalled, and one less in either is
  // not.
  expect(progress.stalled(15_001, 15_999)).toBe(false);
  expect(progress.stalled(15_001, 16_000)).toBe(true);
  expect(progress.stalled(15_000, 16_000)).toBe(false);
});
