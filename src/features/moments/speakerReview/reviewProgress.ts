import { normalizeName } from '#base/normalizeName.ts';
import { nameOfSubject } from '#features/speakers/nameOfSubject.ts';
import type { VoiceprintEnrollmentInput } from '#features/speakers/voiceprints/enrollmentInput.ts';
import {
  hasSelfVoiceprint,
  selfVoiceprint,
} from '#features/speakers/voiceprints/selfVoiceprint.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { isNameless } from '#ui/environment/speakerLabel.ts';
import type { SpeakerReviewCandidate } from './candidates.ts';
import { type SpeakerReviewChoice, speakerPatchOf } from './speakerChoice.ts';

/** The user's answers about one speaker so far. */
export interface SpeakerProgress {
  /** The details that the user has entered or selected. */
  draft?: SpeakerReviewChoice;
  /** The details that are being saved. */
  answer?: SpeakerReviewChoice;
  /** The existing voiceprint that the user has selected for the speaker. */
  voiceprint?: Voiceprint;
  /** Whether to create the suggested voiceprint when the user confirms the speaker. */
  keepsVoice?: boolean;
  /** The id of the voiceprint that was created during this review. */
  addedFeatureId?: string;
  /**
   * A request for a voiceprint whose result is unknown. A retry sends the same request, to avoid a second voiceprint.
   */
  unansweredEnrollment?: VoiceprintEnrollmentInput;
  confirmed?: boolean;
  /**
   * Set when the user has skipped or confirmed the speaker, so that the review moves on. Showing all speakers begins again
   * with everybody.
   */
  skipped?: boolean;
}

export interface ReviewProgress {
  /** The answers by speaker id. */
  speakers: Partial<Record<string, SpeakerProgress>>;
  selected?: string;
  /** Whether to show all speakers, including confirmed ones and those that the service doesn't ask about. */
  showAll: boolean;
  /** Whether a voiceprint is being created. */
  registering: boolean;
  error?: string;
}

/** Gives asynchronous functions access to the current state of the review. */
export interface ReviewAccess {
  get: () => ReviewProgress;
  set: (
    step: Partial<ReviewProgress> | ((progress: ReviewProgress) => Partial<ReviewProgress>),
  ) => void;
  /** Returns a function that tells whether the same review is still open. Call this before asynchronous work. */
  guard: () => () => boolean;
}

export const firstProgress: ReviewProgress = {
  speakers: {},
  showAll: false,
  registering: false,
};

export const withSpeaker = (
  { speakers }: ReviewProgress,
  speakerId: string,
  step: SpeakerProgress,
): Pick<ReviewProgress, 'speakers'> => ({
  speakers: { ...speakers, [speakerId]: { ...speakers[speakerId], ...step } },
});

/**
 * Starts the review again with all speakers. Drafts are discarded, except those for which a voiceprint is being
 * created.
 */
export const withEverybody = ({ speakers }: ReviewProgress): Partial<ReviewProgress> => ({
  showAll: true,
  error: undefined,
  speakers: Object.fromEntries(
    Object.entries(speakers).map(([id, speaker]) => [
      id,
      {
        ...speaker,
        draft: speaker?.unansweredEnrollment && speaker.draft,
        skipped: false,
      },
    ]),
  ),
});

export const confirmedSpeakers = ({ speakers }: ReviewProgress): Set<string> =>
  new Set(Object.keys(speakers).filter((id) => speakers[id]?.confirmed));

/** Returns the current speaker and all who can still be selected. */
export function speakersInReview(
  candidates: readonly SpeakerReviewCandidate[],
  { speakers, selected, showAll }: ReviewProgress,
) {
  const progressOf = ({ speaker_id }: SpeakerReviewCandidate) => speakers[speaker_id] ?? {};
  // A speaker whom the user has begun to edit stays in the review, even after somebody else has named them.
  const isBegun = (each: SpeakerReviewCandidate) => progressOf(each).draft !== undefined;
  const visible = candidates.filter((each) => showAll || each.flagged || isBegun(each));
  const unsaved = visible.filter((each) => {
    const { skipped, confirmed } = progressOf(each);
    return !skipped && (showAll || !confirmed);
  });
  // While a name is being saved, the user can already name the next speaker.
  const unanswered = unsaved.filter((each) => !progressOf(each).answer);
  const remaining = unanswered.length > 0 ? unanswered : unsaved;
  const current =
    remaining.find(({ speaker_id }) => speaker_id === selected) ??
    remaining.find(isBegun) ??
    remaining[0];
  const done = visible.length - remaining.length;
  return {
    current,
    selectable: remaining.map((each) => ({ ...each, ...progressOf(each).draft })),
    position: current ? done + remaining.indexOf(current) + 1 : Math.max(visible.length, 1),
    total: visible.length,
  };
}

const voiceprintIdOf = (
  candidate: SpeakerReviewCandidate,
  { voiceprint, addedFeatureId }: SpeakerProgress,
): string | undefined =>
  voiceprint?.feature_id ?? addedFeatureId ?? candidate.voiceprint_feature_id;

/** Returns the user's draft for a speaker, or else the known details. */
export const draftOf = (
  candidate: SpeakerReviewCandidate,
  { draft }: SpeakerProgress,
): SpeakerReviewChoice =>
  draft ?? {
    ...speakerPatchOf(candidate),
    voiceprint_feature_id: candidate.voiceprint_feature_id,
  };

/** Whether a speaker is known to be the user: by an earlier answer, or by the voice. */
function isKnownUser(
  candidate: SpeakerReviewCandidate,
  progress: SpeakerProgress,
  voiceprints: readonly Voiceprint[] | null,
): boolean {
  const own = selfVoiceprint(voiceprints)?.feature_id;
  return (
    candidate.subject === 'self' ||
    (own !== undefined && voiceprintIdOf(candidate, progress) === own)
  );
}

/** Whether the user can't change if the speaker is "me", because the voiceprints already show that. */
export const isIdentityLocked = (
  candidate: SpeakerReviewCandidate,
  progress: SpeakerProgress,
  voiceprints: readonly Voiceprint[] | null,
): boolean =>
  progress.voiceprint !== undefined ||
  (hasSelfVoiceprint(voiceprints) && !isKnownUser(candidate, progress, voiceprints));

/** The user's name, and whether another speaker is already identified as the user. */
interface KnownUser {
  name: string;
  isFound: boolean;
}

/**
 * Returns the details that a confirmation would save for a speaker. An unnamed speaker may be assumed to be the user.
 */
export function choiceOf(
  candidate: SpeakerReviewCandidate,
  progress: SpeakerProgress,
  voiceprints: readonly Voiceprint[] | null,
  user: KnownUser,
): SpeakerReviewChoice {
  const draft = draftOf(candidate, progress);
  if (progress.voiceprint) return draft;
  if (isIdentityLocked(candidate, progress, voiceprints)) return { ...draft, subject: 'other' };
  const name = normalizeName(draft.display_name);
  const isOther = user.isFound || (!isNameless(name) && name !== user.name);
  const guess = isOther && !isKnownUser(candidate, progress, voiceprints) ? 'other' : 'self';
  const subject = draft.subject === 'unspecified' ? guess : draft.subject;
  if (progress.draft || subject !== 'self') return { ...draft, subject };
  // Show the user's name until the user edits the details.
  return { ...draft, subject, display_name: nameOfSubject('self', name, name, user.name) };
}

/** Whether another speaker of the moment is the user. */
export const isUserAmongOthers = (
  speakerId: string,
  candidates: readonly SpeakerReviewCandidate[],
  { speakers }: ReviewProgress,
): boolean =>
  candidates.some(({ speaker_id, subject }) => {
    const { confirmed, draft, answer } = speakers[speaker_id] ?? {};
    const given = answer ?? (confirmed ? draft : undefined);
    return speaker_id !== speakerId && (given?.subject ?? subject) === 'self';
  });

/** Returns the details of a speaker to whom the user has assigned a voiceprint. */
export const choiceOfVoiceprint = (
  speaker_id: string,
  { feature_id, display_name, subject, linked_relation_id }: Voiceprint,
): SpeakerReviewChoice => ({
  speaker_id,
  display_name,
  subject,
  relation_id: linked_relation_id,
  voiceprint_feature_id: feature_id,
  voiceprint_resolution: {
    kind: 'userConfirmed',
    feature_id,
    display_name_snapshot: display_name,
  },
});

/**
 * Returns whether a speaker has a voiceprint, can get one, and will get one when confirmed. Each voiceprint needs a
 * name.
 */
export function voiceKeeping(
  speaker: SpeakerReviewCandidate | undefined,
  { speakers, showAll }: ReviewProgress,
  { hasAudio, hasSample, name }: { hasAudio: boolean; hasSample: boolean; name: string },
) {
  const progress = (speaker && speakers[speaker.speaker_id]) ?? {};
  const isKept = speaker !== undefined && voiceprintIdOf(speaker, progress) !== undefined;
  const isClear = hasAudio && hasSample && !isKept;
  const needsName = isClear && isNameless(name);
  const canBeKept = isClear && !needsName;
  // Don't suggest a voiceprint while the user looks through all speakers, because the service hasn't asked about them.
  const isSuggested = canBeKept && !showAll && speaker?.suggestion !== undefined;
  const isWanted = isSuggested && (progress.keepsVoice ?? true);
  return { isKept, needsName, canBeKept, isSuggested, isWanted };
}
