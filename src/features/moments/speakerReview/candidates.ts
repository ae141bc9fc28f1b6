import type { Suggestion } from '#features/personal/suggestions/suggestion.ts';
import { isVoiceCreate } from '#features/personal/suggestions/suggestionWords.ts';
import type { SpeakerReviewItem, SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { isNameless } from '#ui/environment/speakerLabel.ts';

/** A speaker of a moment whom the user can name. */
export interface SpeakerReviewCandidate extends Omit<SpeakerReviewItem, 'suggestion_id'> {
  /** Whether the service asks the user to name this speaker. */
  flagged: boolean;
  /** The suggestion to create a voiceprint of this speaker. */
  suggestion?: Suggestion;
}

const newCandidate = (speaker_id: string): SpeakerReviewCandidate => ({
  speaker_id,
  display_name: '',
  subject: 'unspecified',
  speaking_ms: 0,
  segment_count: 0,
  preview_available: false,
  flagged: false,
});

const knownSubject = ({ subject }: Pick<RunSpeaker, 'subject'>) =>
  subject === 'unspecified' ? undefined : subject;

/**
 * Returns the speakers of a moment in the order in which they first speak. If segments contain different details of a
 * speaker, the last ones count.
 */
export function speakersFromTranscript(detail?: MomentDetail): SpeakerReviewCandidate[] {
  const speakers = new Map<string, SpeakerReviewCandidate>();
  for (const segment of detail?.editable_transcript?.segments ?? []) {
    const { speaker_id, duration_ms = 0 } = segment;
    if (!speaker_id) continue;
    const speaker = speakers.get(speaker_id) ?? newCandidate(speaker_id);
    const isDuration = Number.isFinite(duration_ms) && duration_ms > 0;
    speakers.set(speaker_id, {
      ...speaker,
      display_name: segment.speaker_display_name || speaker.display_name,
      subject: segment.speaker_subject ?? speaker.subject,
      relation_id: segment.speaker_relation_id || speaker.relation_id,
      speaking_ms: speaker.speaking_ms + (isDuration ? duration_ms : 0),
      segment_count: speaker.segment_count + 1,
    });
  }
  return [...speakers.values()];
}

/** Adds details from a suggestion to a candidate, but only those that are missing. */
const withSuggestion = (
  candidate: SpeakerReviewCandidate,
  suggestion: Suggestion,
  occurrence: NonNullable<Suggestion['voiceprint']>['occurrences'][number],
): SpeakerReviewCandidate => ({
  ...candidate,
  flagged: true,
  suggestion,
  speaking_ms: candidate.speaking_ms || occurrence.speaking_ms,
  segment_count: candidate.segment_count || occurrence.segment_count,
  sample_text: candidate.sample_text ?? occurrence.sample_text,
  display_name: candidate.display_name || suggestion.voiceprint!.suggested_display_name,
  subject: knownSubject(candidate) ?? suggestion.voiceprint!.speaker_subject,
  relation_id: candidate.relation_id ?? suggestion.voiceprint!.suggested_relation_id,
});

/** Replaces details of a candidate by those that the review contains. */
const withPromptItem = (
  candidate: SpeakerReviewCandidate,
  item: SpeakerReviewItem,
  suggestions: readonly Suggestion[],
): SpeakerReviewCandidate => ({
  ...candidate,
  flagged: true,
  // If the review has no name for the speaker, use the name from the transcript. It may be newer than the review.
  display_name: isNameless(item.display_name)
    ? candidate.display_name || item.display_name
    : item.display_name,
  subject: knownSubject(item) ?? candidate.subject,
  relation_id: item.relation_id ?? candidate.relation_id,
  sample_text: item.sample_text ?? candidate.sample_text,
  voiceprint_feature_id: item.voiceprint_feature_id ?? candidate.voiceprint_feature_id,
  speaking_ms: item.speaking_ms || candidate.speaking_ms,
  segment_count: item.segment_count || candidate.segment_count,
  preview_available: item.preview_available,
  suggestion:
    candidate.suggestion ??
    suggestions.find(({ suggestion_id }) => suggestion_id === item.suggestion_id),
});

/**
 * Returns all speakers whom the user can name. Their details come from the review, or else from the transcript, or else
 * from a suggestion. Speakers that the service asks about come first, then those who spoke longest.
 */
export function mergeSpeakerReviewCandidates(
  speakers: readonly SpeakerReviewCandidate[],
  prompt: SpeakerReviewPrompt | undefined,
  suggestions: readonly Suggestion[],
  momentId: number,
): SpeakerReviewCandidate[] {
  const merged = new Map(speakers.map((speaker) => [speaker.speaker_id, speaker]));
  const candidateOf = (id: string) => merged.get(id) ?? newCandidate(id);

  for (const suggestion of suggestions.filter(isVoiceCreate)) {
    for (const occurrence of suggestion.voiceprint?.occurrences ?? []) {
      const { moment_id, speaker_id } = occurrence;
      if (moment_id === momentId && speaker_id)
        merged.set(speaker_id, withSuggestion(candidateOf(speaker_id), suggestion, occurrence));
    }
  }
  for (const item of prompt?.moment_id === momentId ? prompt.items : []) {
    const { speaker_id } = item;
    merged.set(speaker_id, withPromptItem(candidateOf(speaker_id), item, suggestions));
  }
  return [...merged.values()].sort(
    (one, other) =>
      Number(other.flagged) - Number(one.flagged) || other.speaking_ms - one.speaking_ms,
  );
}

type Confirmed = ReadonlySet<string>;

const isPending = ({ flagged, speaker_id }: SpeakerReviewCandidate, confirmed: Confirmed) =>
  flagged && !confirmed.has(speaker_id);

/** Returns the ids of all speakers who are confirmed or about whom the service doesn't ask. */
export const reviewedSpeakerIds = (
  candidates: readonly SpeakerReviewCandidate[],
  confirmed: Confirmed,
): string[] =>
  candidates.filter((each) => !isPending(each, confirmed)).map(({ speaker_id }) => speaker_id);

/** Returns how many speakers the user still has to confirm. */
export const pendingSpeakerCount = (
  candidates: readonly SpeakerReviewCandidate[],
  confirmed: Confirmed,
): number => candidates.filter((each) => isPending(each, confirmed)).length;
