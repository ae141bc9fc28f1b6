/*
 * Checks how transcript lines are assigned to the speakers of a speaker map: which name a line
 * shows, when it stays as it is, and which speaker can be corrected at it. The helpers build a
 * default case in which speaker 2 was merged into speaker 5, and the tests vary single fields of
 * it.
 */
import { expect, test } from 'vitest';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { projectSegmentSpeaker, speakerOfSegment } from './segmentSpeakers.ts';

/**
 * Only speaker 5 is listed, so a line of speaker 2 finds Ann through the alias. Her name appears
 * on lines only once 5 is confirmed.
 */
const map = (confirmed_speaker_ids: string[] = []): SpeakerMap => ({
  revision: '1',
  speakers: [
    { speaker_id: '5', display_name: 'Ann', subject: 'self', voiceprint_feature_id: 'voice' },
  ],
  confirmed_speaker_ids,
  aliases: [{ source_speaker_id: '2', canonical_speaker_id: '5' }],
  distinct_speakers: [],
});
const line = (more: Partial<LiveTranscriptSegment>): LiveTranscriptSegment => ({
  id: 'line',
  text: 'Hello',
  translations: [],
  speaker: '2',
  speaker_id: '2',
  ...more,
});
/**
 * The original id 2 is kept next to the canonical 5, so a later map can resolve the line again.
 */
const merged = { speaker_id: '5', source_speaker_id: '2', speaker_key: 'run:R:speaker:5' };

// A label that merely repeats id 2 gives way to the id 5, while Bob stays until the confirmed name
// Ann replaces it.
test.each([
  ['a merged speaker', line({}), map(), { ...merged, speaker: '5' }],
  ['a label that only repeats the id', line({ speaker: 'speaker_2' }), map(), { speaker: '5' }],
  ['its own name', line({ speaker: 'Bob' }), map(), { ...merged, speaker: 'Bob' }],
  [
    'a confirmed speaker',
    line({ speaker: 'Bob', partial: true }),
    map(['5']),
    { ...merged, speaker: 'Ann', speaker_subject: 'self', voiceprint_feature_id: 'voice' },
  ],
])('assigns a line with %s to its speaker', (_, segment, speakers, expected) => {
  expect(projectSegmentSpeaker(segment, speakers, 'R')).toMatchObject(expected);
});

test.each([
  ['of another run', line({ speaker_scope_id: 'other' })],
  ['without a speaker', line({ speaker_id: undefined })],
  ['of an unknown speaker', line({ speaker_id: '9' })],
])("doesn't change a line %s", (_, segment) => {
  // `toBe` demands the same object, not just an equal one.
  expect(projectSegmentSpeaker(segment, map(['5']), 'R')).toBe(segment);
});

test("finds the speaker of a line, even if the speaker map doesn't contain that speaker", () => {
  expect(speakerOfSegment(line({}), map(), 'R')?.display_name).toBe('Ann');
  // Speaker 9 is not in the map, so the result is built from the line itself.
  expect(speakerOfSegment(line({ speaker_id: '9', speaker: 'Bob' }), map(), 'R')).toEqual({
    speaker_id: '9',
    display_name: 'Bob',
    subject: 'unspecified',
  });
  expect(speakerOfSegment(line({ partial: true }), map(), 'R')).toBeUndefined();
  expect(speakerOfSegment(line({ speaker_scope_id: 'other' }), map(), 'R')).toBeUndefined();
});
