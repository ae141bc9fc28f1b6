/*
 * Exercises the pure functions that decide which speaker a review shows, whether that speaker is
 * taken to be the user, and whether a voiceprint can be created. Each test builds a plain
 * `ReviewProgress` on top of `firstProgress` and passes it in, so no state carries over between
 * tests. `withSpeaker` returns only the `speakers` part, which has to be spread over a full
 * progress before the next call can use it.
 */
import { expect, test } from 'vitest';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { SpeakerReviewCandidate } from './candidates.ts';
import { speakerPatchOf } from './speakerChoice.ts';
import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import {
  choiceOf,
  firstProgress,
  isIdentityLocked,
  isUserAmongOthers,
  type ReviewProgress,
  speakersInReview,
  voiceKeeping,
  withEverybody,
  withSpeaker,
} from './reviewProgress.ts';

/**
 * The default subject is `unspecified`, so `choiceOf` has to guess unless a test passes a subject.
 * `more` is spread last and overrides any default.
 */
const candidate = (speaker_id: string, more: Partial<SpeakerReviewCandidate> = {}) => ({
  speaker_id,
  display_name: '',
  subject: 'unspecified' as const,
  speaking_ms: 0,
  segment_count: 0,
  preview_available: false,
  flagged: true,
  ...more,
});
/**
 * `c` isn't flagged, so it counts only with `showAll` or once it has a draft. The total is
 * therefore 2 or 3.
 */
const everybody = [candidate('a'), candidate('b'), candidate('c', { flagged: false })];

/**
 * Condenses the result to the current id, the selectable ids and "position/total", so that each
 * case below fits on one line.
 */
const inReview = (progress: Partial<ReviewProgress>) => {
  const { current, selectable, position, total } = speakersInReview(everybody, {
    ...firstProgress,
    ...progress,
  });
  const left = selectable.map(({ speaker_id }) => speaker_id).join(' ');
  return [current?.speaker_id, left, `${position}/${total}`];
};

// Position counts the visible speakers who are done. With `a` confirmed, 2 are visible and 1
// remains, so `b` is at 1 + 0 + 1 = 2. With everybody skipped there is no current speaker, and the
// position falls back to the total. A draft for `c` makes it current ahead of `a`, because a begun
// speaker comes before the first one when nobody is selected.
test.each<[string, Partial<ReviewProgress>, ReturnType<typeof inReview>]>([
  ['at first', {}, ['a', 'a b', '1/2']],
  ['after the second is selected', { selected: 'b' }, ['b', 'a b', '2/2']],
  [
    'after somebody else has named the one who is being edited',
    { speakers: { c: { draft: candidate('c') } } },
    ['c', 'a b c', '3/3'],
  ],
  [
    'after the first is confirmed',
    { speakers: { a: { confirmed: true, skipped: true } } },
    ['b', 'b', '2/2'],
  ],
  [
    'after all are skipped',
    { speakers: { a: { skipped: true }, b: { skipped: true } } },
    [undefined, '', '2/2'],
  ],
  [
    'when all speakers are shown',
    { showAll: true, speakers: { a: { confirmed: true } } },
    ['a', 'a b c', '1/3'],
  ],
])('returns the current and the remaining speakers %s', (_, progress, expected) => {
  expect(inReview(progress)).toEqual(expected);
});

test('discards drafts when the user starts again with all speakers, unless a voiceprint is being created', () => {
  const draft = { ...candidate('a'), display_name: 'Typed' };
  const unansweredEnrollment = { source_kind: 'moment', moment_id: 7, speaker_id: 'a' } as const;
  const begun = withSpeaker(firstProgress, 'a', { draft, skipped: true, unansweredEnrollment });
  // The step for `b` must start from this merged state, or the entry for `a` would be lost.
  const progress = { ...firstProgress, ...begun };
  const { speakers } = withEverybody({
    ...progress,
    ...withSpeaker(progress, 'b', { draft, skipped: true }),
  });
  // Only `a` has an unanswered enrollment, so only its draft survives for the retry.
  expect(speakers).toMatchObject({ a: { draft, skipped: false }, b: { draft: undefined } });
});

const voiceprint = (feature_id: string, subject: Voiceprint['subject']) =>
  ({ feature_id, subject, status: 'active', display_name: feature_id }) as Voiceprint;
const own = voiceprint('own', 'self');

// Without an own voiceprint, a nameless speaker or one called "Sam" is guessed to be the user, and
// an explicit subject overrides the guess. Once `own` exists, the identity is locked to `other`
// unless the speaker's subject or voiceprint id already points to the user.
test.each([
  { known: [], speaker: {}, subject: 'self' },
  { known: [], speaker: { display_name: 'Speaker 1' }, subject: 'self' },
  { known: [], speaker: { display_name: 'Sam' }, subject: 'self' },
  { known: [], speaker: { display_name: 'Anna' }, subject: 'other' },
  { known: [], speaker: { display_name: 'Anna', subject: 'self' as const }, subject: 'self' },
  { known: [], speaker: { subject: 'other' as const }, subject: 'other' },
  { known: [own], speaker: {}, subject: 'other' },
  { known: [own], speaker: { subject: 'self' as const }, subject: 'self' },
  { known: [own], speaker: { voiceprint_feature_id: 'own' }, subject: 'self' },
])(
  'the speaker $speaker with the existing voiceprints $known is $subject',
  ({ known, speaker, subject }) => {
    const user = { name: 'Sam', isFound: false };
    expect(choiceOf(candidate('a', speaker), {}, known, user).subject).toBe(subject);
  },
);

test('shows the user’s name for a speaker who is probably the user, until the name is edited', () => {
  const user = { name: 'Sam', isFound: false };
  const nameOf = (speaker: SpeakerReviewCandidate, progress = {}) =>
    choiceOf(speaker, progress, [], user).display_name;
  const nameless = candidate('a', { display_name: 'Speaker 1' });
  expect(nameOf(nameless)).toBe('Sam');
  // Even an unchanged draft counts as an edit, so the user's name is no longer filled in.
  expect(nameOf(nameless, { draft: nameless })).toBe('Speaker 1');
  expect(nameOf(candidate('a', { display_name: 'Anna' }))).toBe('Anna');
});

test.each([
  { voiceprint_feature_id: 'own' },
  { voiceprint_feature_id: 'own', subject: 'self' as const },
  { subject: 'self' as const },
])(
  'treats the known user %j as the user under any name, until “Someone else” is chosen',
  (known) => {
    // The user's name equals the heard name, so only the renamed draft tests that recognition
    // doesn't depend on the name.
    const heard = candidate('a', { display_name: 'Kate', ...known });
    const user = { name: 'Kate', isFound: false };
    const subjectOf = (change: Partial<SpeakerReviewCandidate>) =>
      choiceOf(heard, { draft: { ...heard, ...change } }, [own], user).subject;
    expect(subjectOf({ display_name: 'Katherine Lang' })).toBe('self');
    expect(subjectOf({ subject: 'other' })).toBe('other');
    // If this were locked, `choiceOf` would return `other` before it looked at the draft's
    // subject.
    expect(isIdentityLocked(heard, {}, [own])).toBe(false);
  },
);

test('assumes only one speaker to be the user', () => {
  const speakers = [candidate('a'), candidate('b')];
  const subjectOf = (id: string, progress: ReviewProgress) => {
    const isFound = isUserAmongOthers(id, speakers, progress);
    const user = { name: 'Sam', isFound };
    return choiceOf(candidate(id), progress.speakers[id] ?? {}, [], user).subject;
  };
  expect(subjectOf('a', firstProgress)).toBe('self');
  // The draft of `a` counts for the others only because it is confirmed. `b` is nameless too and
  // would otherwise be guessed as `self`.
  const draft = { ...speakerPatchOf(candidate('a')), subject: 'self' as const };
  const after = {
    ...firstProgress,
    ...withSpeaker(firstProgress, 'a', { draft, confirmed: true }),
  };
  expect(subjectOf('b', after)).toBe('other');
});

test('treats a review as the same one after its id has arrived', () => {
  const review = (speaker: string, review_id?: string): SpeakerReviewPrompt => ({
    moment_id: 7,
    review_id,
    items: [candidate(speaker)],
  });
  expect(isSameReview(review('a'), review('a', 'r1'))).toBe(true);
  expect(isSameReview(review('a'), review('b', 'r1'))).toBe(false);
  // When both reviews have an id, the ids decide, even if the speakers differ. When one id is
  // missing, the speakers are compared instead.
  expect(isSameReview(review('a', 'r1'), review('b', 'r1'))).toBe(true);
  expect(isSameReview(review('a', 'r1'), review('a', 'r2'))).toBe(false);
  expect(isSameReview(review('a', 'r1'), undefined)).toBe(false);
  expect(isSameReview(undefined, review('a'))).toBe(false);
});

test.each([
  ['Ann', { needsName: false, canBeKept: true }],
  ['', { needsName: true, canBeKept: false }],
  ['speaker_1', { needsName: true, canBeKept: false }],
  ['Speaker 1', { needsName: true, canBeKept: false }],
])('allows a voiceprint only for a real name: %j', (name, expected) => {
  // Audio and a sample are present and the candidate has no voiceprint, so the name alone decides
  // the result.
  const heard = { hasAudio: true, hasSample: true, name };
  expect(voiceKeeping(candidate('a'), firstProgress, heard)).toMatchObject(expected);
});
