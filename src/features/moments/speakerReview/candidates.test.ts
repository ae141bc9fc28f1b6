/*
 * Checks how the speakers of a moment are collected, merged with the review and with suggestions,
 * sorted and counted. The helpers build the smallest objects that the functions read, so each test
 * names just the details that it is about.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { Suggestion } from '#features/personal/suggestions/suggestion.ts';
import {
  mergeSpeakerReviewCandidates,
  pendingSpeakerCount,
  reviewedSpeakerIds,
  type SpeakerReviewCandidate,
  speakersFromTranscript,
} from './candidates.ts';
import { mergedTranscriptSpeakers } from './speakerChoice.ts';
import type { SpeakerReviewItem } from '#features/speakers/review/prompt.ts';

/**
 * The cast allows segments that lack most fields, which the tests need for missing details.
 */
const detailOf = (segments: object[]) => ({ editable_transcript: { segments } }) as MomentDetail;

const candidate = (speaker_id: string, more: Partial<SpeakerReviewCandidate> = {}) => ({
  speaker_id,
  display_name: '',
  subject: 'unspecified' as const,
  speaking_ms: 0,
  segment_count: 0,
  preview_available: false,
  flagged: false,
  ...more,
});

/**
 * Drops `flagged`, because items of a review don't have it. Merging has to set it.
 */
const item = (speaker_id: string, more: Partial<SpeakerReviewItem> = {}) => {
  const { flagged: _flagged, ...plain } = candidate(speaker_id);
  return { ...plain, ...more };
};

/**
 * The 700 ms and 2 segments differ from the zeros of a plain candidate, so a test can tell where a
 * number came from.
 */
const unknownVoice = (momentId: number, speaker_id: string) =>
  ({
    suggestion_id: `keep ${speaker_id}`,
    kind: 'voiceprint',
    action: 'create',
    voiceprint: {
      suggested_display_name: 'Guessed',
      speaker_subject: 'other',
      occurrences: [{ moment_id: momentId, speaker_id, speaking_ms: 700, segment_count: 2 }],
    },
  }) as Suggestion;

test('collects the speakers of a transcript with their speaking time and their latest details', () => {
  // The second segment has no speaker and is skipped. The empty name and the missing subject must
  // not erase earlier ones, and NaN must not spoil the sum.
  const speakers = speakersFromTranscript(
    detailOf([
      { speaker_id: 'a', speaker_display_name: 'Ann', speaker_subject: 'other', duration_ms: 1000 },
      { duration_ms: 500 },
      { speaker_id: 'b', duration_ms: 10 },
      { speaker_id: 'a', speaker_display_name: '', duration_ms: 0 },
      { speaker_id: 'a', speaker_relation_id: 'r', duration_ms: Number.NaN },
    ]),
  );
  // Speaker a gets 1000 + 0 ms, as NaN is ignored, but all 3 segments count. `toEqual` treats the
  // undefined relation of b as absent.
  expect(speakers).toEqual([
    candidate('a', {
      display_name: 'Ann',
      subject: 'other',
      relation_id: 'r',
      speaking_ms: 1000,
      segment_count: 3,
    }),
    candidate('b', { speaking_ms: 10, segment_count: 1 }),
  ]);
  expect(speakersFromTranscript()).toEqual([]);
});

test('puts speakers that the service asks about first, then sorts by speaking time', () => {
  const spoken = [
    candidate('long', { speaking_ms: 9000 }),
    candidate('first', { speaking_ms: 50, preview_available: true }),
    candidate('second', { speaking_ms: 50, display_name: 'Known' }),
  ];
  const items = [
    item('second', { display_name: 'Speaker 2' }),
    item('first'),
    item('new', { speaking_ms: 60 }),
  ];
  const merge = (momentId: number) =>
    mergeSpeakerReviewCandidates(spoken, { moment_id: 7, items }, [], momentId);
  // Among the flagged speakers, 60 ms comes before 50 ms. The two with 50 ms keep their order from
  // the transcript, and the 9000 ms of an unflagged speaker don't help. "Speaker 2" counts as no
  // name, so "Known" stays.
  expect(merge(7)).toMatchObject([
    { speaker_id: 'new', flagged: true },
    { speaker_id: 'first', flagged: true, preview_available: false },
    { speaker_id: 'second', flagged: true, display_name: 'Known', speaking_ms: 50 },
    { speaker_id: 'long', flagged: false },
  ]);
  // A review of moment 7 must not flag anybody in moment 8.
  expect(merge(8).some(({ flagged }) => flagged)).toBe(false);
});

test('fills in missing details from a voiceprint suggestion, but prefers those of the review', () => {
  const suggestions = [unknownVoice(7, 'a'), unknownVoice(7, 'b'), unknownVoice(8, 'c')];
  const merge = (items: SpeakerReviewItem[]) =>
    mergeSpeakerReviewCandidates(
      [candidate('a', { display_name: 'Ann', speaking_ms: 900 }), candidate('c')],
      { moment_id: 7, items },
      suggestions,
      7,
    );
  // Speaker a keeps its 900 ms but takes the 2 segments, since it had 0. Speaker b exists only
  // through the suggestion and the review, whose name replaces "Guessed". The suggestion for c
  // belongs to moment 8.
  expect(merge([item('b', { display_name: 'Bea' })])).toMatchObject([
    { speaker_id: 'a', display_name: 'Ann', subject: 'other', speaking_ms: 900, segment_count: 2 },
    { speaker_id: 'b', display_name: 'Bea', suggestion: { suggestion_id: 'keep b' } },
    { speaker_id: 'c', flagged: false },
  ]);
  // Here the review names the suggestion by its id, so the moment of its occurrence doesn't
  // matter. With 0 ms, c comes last although it is flagged.
  expect(merge([item('c', { suggestion_id: 'keep c' })]).at(-1)).toMatchObject({
    speaker_id: 'c',
    flagged: true,
    suggestion: { suggestion_id: 'keep c' },
  });
});

test('counts only speakers that the service asks about as pending', () => {
  const speakers = [
    candidate('a', { flagged: true }),
    candidate('b', { flagged: true }),
    candidate('c'),
  ];
  // Speaker b is left: a is confirmed, and nobody asks about c.
  expect(pendingSpeakerCount(speakers, new Set(['a']))).toBe(1);
  expect(reviewedSpeakerIds(speakers, new Set(['a']))).toEqual(['a', 'c']);
  expect(pendingSpeakerCount([candidate('c')], new Set())).toBe(0);
});

test('replaces the names of a transcript with the user’s choices', () => {
  const detail = detailOf([
    { speaker_id: 'a', speaker_display_name: 'Ann' },
    { speaker_id: 'b', speaker_display_name: 'Bea', speaker_subject: 'other' },
  ]);
  const choice = (speaker_id: string, display_name: string) => ({
    speaker_id,
    display_name,
    subject: 'self' as const,
    relation_id: undefined,
  });
  // The chosen name is trimmed, a speaker without a choice keeps the details of the transcript,
  // and a choice for an unknown speaker is added at the end.
  expect(mergedTranscriptSpeakers(detail, [choice('a', ' Anna '), choice('new', 'Noa')])).toEqual([
    choice('a', 'Anna'),
    { ...choice('b', 'Bea'), subject: 'other' },
    choice('new', 'Noa'),
  ]);
});
