import { parseRunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';
import type {
  SpeakerReviewItem as SpeakerReviewItemMessage,
  SpeakerReviewPrompt as SpeakerReviewPromptMessage,
} from '#schema/vorlane/moment/v1/speaker_review_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Speaker whom the user should name. */
export interface SpeakerReviewItem {
  speaker_id: string;
  display_name: string;
  subject: SpeakerSubjectName;
  relation_id?: string;
  voiceprint_feature_id?: string;
  sample_text?: string;
  speaking_ms: number;
  segment_count: number;
  /** Id of the service's suggestion to create a voiceprint for this speaker. */
  suggestion_id?: string;
  preview_available: boolean;
}

/** Request of the service to name the speakers of a moment. */
export interface SpeakerReviewPrompt {
  moment_id: number;
  items: SpeakerReviewItem[];
  /** Undefined if the prompt came with the `completed` event of a run. */
  review_id?: string;
  transcript_revision?: number;
}

function parseItem({ speaker, ...item }: SpeakerReviewItemMessage): SpeakerReviewItem {
  requirePart(speaker?.speakerId, 'speaker_review speaker_id');
  const { voiceprint_resolution: _resolution, ...known } = parseRunSpeaker(speaker!);
  return {
    ...known,
    sample_text: item.sampleText || undefined,
    speaking_ms: toSafeInteger(item.speakingMs, 'speaker_review.speaking_ms'),
    segment_count: item.segmentCount,
    suggestion_id: item.suggestionId || undefined,
    preview_available: item.previewAvailable,
  };
}

/** Returns undefined if no speaker needs a name. */
export function parseSpeakerReviewPrompt(
  prompt?: SpeakerReviewPromptMessage,
): SpeakerReviewPrompt | undefined {
  if (!prompt?.items.length) return undefined;
  return {
    moment_id: toSafeInteger(prompt.momentId, 'speaker_review.moment_id'),
    items: prompt.items.map(parseItem),
  };
}

/** Returns the prompt together with its id and the revision of the transcript. */
export function projectSpeakerReview(
  prompt?: SpeakerReviewPromptMessage,
): SpeakerReviewPrompt | undefined {
  const review = parseSpeakerReviewPrompt(prompt);
  return (
    review && {
      ...review,
      review_id: prompt!.reviewId || undefined,
      transcript_revision: Number(prompt!.transcriptRevision),
    }
  );
}

const itemsOf = ({ items }: SpeakerReviewPrompt): string => JSON.stringify(items);

export const hasSameItems = (one: SpeakerReviewPrompt, other: SpeakerReviewPrompt): boolean =>
  itemsOf(one) === itemsOf(other);

/** Whether both prompts are the same. If a prompt has no id yet, the speakers are compared. */
export function isSameReview(one?: SpeakerReviewPrompt, other?: SpeakerReviewPrompt): boolean {
  if (!one || !other) return one === other;
  if (one.review_id === other.review_id) return true;
  if (one.review_id && other.review_id) return false;
  return hasSameItems(one, other);
}
