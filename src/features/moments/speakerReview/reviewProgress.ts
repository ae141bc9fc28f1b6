import { normalizeName } from '#base/normalizeName.ts';
import { isNameless } from '#ui/environment/speakerLabel.ts';
import type { VoiceprintEnrollmentInput } from '#features/speakers/voiceprints/enrollmentInput.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { isOwnName, nameOfSubject } from '#features/speakers/nameOfSubject.ts';
import { selfVoiceprint } from '#features/speakers/voiceprints/selfVoiceprint.ts';
import {
  type SpeakerReviewCandidate,
  type SpeakerReviewChoice,
  speakerPatchOf,
} from './candidates.ts';

/** What the user has done about one speaker. */
export interface SpeakerProgress {
  /** What was typed or chosen. */
  draft?: SpeakerReviewChoice;
  /** What the moment called them when that began. */
  nameSeen?: string;
  /** Whose voice it is, as the user says. */
  voiceprint?: Voiceprint;
  /** Whether the suggestion to keep the voice is accepted with the name. */
  keepsVoice?: boolean;
  /** The voiceprint that was made of the voice during this review. */
  addedFeatureId?: string;
  /** A voiceprint that was asked for and may have been made: a second try must be the very same. */
  registration?: VoiceprintEnrollmentInput;
  confirmed?: boolean;
  /** Not now. */
  skipped?: boolean;
}

/** How far the user has come with the speakers of a moment. */
export interface ReviewProgress {
  /** By speaker id. */
  speakers: Partial<Record<string, SpeakerProgress>>;
  selected?: string;
  /** Offers also whom nobody asks about, or who is done. */
  showAll: boolean;
  saving: boolean;
  /** A voiceprint is being made. */
  registering: boolean;
  error?: string;
}

/** For what takes a while: the progress as it is now. */
export interface ReviewAccess {
  get: () => ReviewProgress;
  set: (
    step: Partial<ReviewProgress> | ((progress: ReviewProgress) => Partial<ReviewProgress>),
  ) => void;
  /** Taken before asynchronous work; tells afterwards whether the review that asked for it goes on. */
  guard: () => () => boolean;
}

export const firstProgress: ReviewProgress = {
  speakers: {},
  showAll: false,
  saving: false,
  registering: false,
};

export const withSpeaker = (
  { speakers }: ReviewProgress,
  speakerId: string,
  step: SpeakerProgress,
): Pick<ReviewProgress, 'speakers'> => ({
  speakers: { ...speakers, [speakerId]: { ...speakers[speakerId], ...step } },
});

/** Begins anew with everybody. Of what was typed only that stays which a voiceprint is being made of. */
export const withEverybody = ({ speakers }: ReviewProgress): Partial<ReviewProgress> => ({
  showAll: true,
  error: undefined,
  speakers: Object.fromEntries(
    Object.entries(speakers).map(([id, speaker]) => [
      id,
      {
        ...speaker,
        draft: speaker?.registration && speaker.draft,
        skipped: false,
      },
    ]),
  ),
});

export const confirmedSpeakers = ({ speakers }: ReviewProgress): Set<string> =>
  new Set(Object.keys(speakers).filter((id) => speakers[id]?.confirmed));

/** Whose turn it is, and who else is left. */
export function speakersInReview(
  candidates: readonly SpeakerReviewCandidate[],
  { speakers, selected, showAll }: ReviewProgress,
) {
  const progressOf = ({ speaker_id }: SpeakerReviewCandidate) => speakers[speaker_id] ?? {};
  // Others may have named them meanwhile: whoever is writing a name goes on with the same speaker.
  const isBegun = (each: SpeakerReviewCandidate) => progressOf(each).draft !== undefined;
  const visible = candidates.filter((each) => showAll || each.flagged || isBegun(each));
  const left = visible.filter((each) => {
    const { skipped, confirmed } = progressOf(each);
    return !skipped && (showAll || !confirmed);
  });
  const current =
    left.find(({ speaker_id }) => speaker_id === selected) ?? left.find(isBegun) ?? left[0];
  const done = visible.length - left.length;
  return {
    current,
    selectable: left.map((each) => ({ ...each, ...progressOf(each).draft })),
    position: current ? done + left.indexOf(current) + 1 : Math.max(visible.length, 1),
    total: visible.length,
  };
}

/** The voiceprint that a speaker has by now. */
const voiceprintIdOf = (
  candidate: SpeakerReviewCandidate,
  { voiceprint, addedFeatureId }: SpeakerProgress,
): string | undefined =>
  voiceprint?.feature_id ?? addedFeatureId ?? candidate.voiceprint_feature_id;

/** What is known of a speaker, or was typed or chosen. */
export const draftOf = (
  candidate: SpeakerReviewCandidate,
  { draft }: SpeakerProgress,
): SpeakerReviewChoice =>
  draft ?? {
    ...speakerPatchOf(candidate),
    voiceprint_feature_id: candidate.voiceprint_feature_id,
  };

/** What is known of the user: their name, and whether another speaker is the user. */
interface KnownUser {
  name: string;
  isFound: boolean;
}

/**
 * What a confirmation says about a speaker. Whoever has a voiceprint of their own is heard by it, and everybody else is
 * somebody else; before that, a speaker without another name is taken for the user until the user has been found.
 */
export function choiceOf(
  candidate: SpeakerReviewCandidate,
  progress: SpeakerProgress,
  voiceprints: readonly Voiceprint[] | null,
  user: KnownUser,
): SpeakerReviewChoice {
  const draft = draftOf(candidate, progress);
  if (progress.voiceprint) return draft;
  const name = normalizeName(draft.display_name);
  const self = selfVoiceprint(voiceprints);
  const isOwnVoice = voiceprintIdOf(candidate, progress) === self?.feature_id;
  if (self && !(isOwnVoice && isOwnName(name, candidate.display_name, user.name)))
    return { ...draft, subject: 'other' };
  const isOther = user.isFound || (!isNameless(name) && name !== user.name);
  const guess = isOther ? 'other' : 'self';
  const subject = draft.subject === 'unspecified' ? guess : draft.subject;
  if (progress.draft || subject !== 'self') return { ...draft, subject };
  // Until the user says something, they see whom it is taken for.
  return { ...draft, subject, display_name: nameOfSubject('self', name, name, user.name) };
}

/** Whether another speaker of the moment is the user. */
export const isUserAmongOthers = (
  speakerId: string,
  candidates: readonly SpeakerReviewCandidate[],
  { speakers }: ReviewProgress,
): boolean =>
  candidates.some(({ speaker_id, subject }) => {
    const { confirmed, draft } = speakers[speaker_id] ?? {};
    return speaker_id !== speakerId && (confirmed && draft ? draft.subject : subject) === 'self';
  });

/** What is known of a voiceprint becomes what is said about the speaker. */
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

/** Whether a voice is known already, could be, and will be when its speaker is confirmed. It is known by a name. */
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
  // Whoever looks through everybody has not been asked.
  const isSuggested = canBeKept && !showAll && speaker?.suggestion !== undefined;
  const isWanted = isSuggested && (progress.keepsVoice ?? true);
  return { isKept, needsName, canBeKept, isSuggested, isWanted };
}
