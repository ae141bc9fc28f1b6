import { normalizeName } from '#base/normalizeName.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { RunSpeaker, SpeakerVoiceprintResolution } from '#models/speakers/map/runSpeaker.ts';

/** The user's answer about a speaker. */
export interface SpeakerReviewChoice extends Pick<
  RunSpeaker,
  'speaker_id' | 'display_name' | 'subject' | 'relation_id' | 'voiceprint_feature_id'
> {
  voiceprint_resolution?: SpeakerVoiceprintResolution;
}

/** Returns the name and the person of a speaker, without the voiceprint. */
export const speakerPatchOf = ({
  speaker_id,
  display_name,
  subject,
  relation_id,
}: SpeakerReviewChoice): SpeakerReviewChoice => ({
  speaker_id,
  display_name: normalizeName(display_name),
  subject,
  relation_id,
});

/** Returns the speakers of a transcript, with the user's choices in place of the old details. */
export function mergedTranscriptSpeakers(
  detail: MomentDetail,
  choices: readonly SpeakerReviewChoice[],
): SpeakerReviewChoice[] {
  const speakers = new Map<string, SpeakerReviewChoice>();
  for (const segment of detail.editable_transcript?.segments ?? []) {
    if (!segment.speaker_id) continue;
    speakers.set(segment.speaker_id, {
      speaker_id: segment.speaker_id,
      display_name: segment.speaker_display_name ?? '',
      subject: segment.speaker_subject ?? 'unspecified',
      relation_id: segment.speaker_relation_id,
    });
  }
  for (const choice of choices) speakers.set(choice.speaker_id, speakerPatchOf(choice));
  return [...speakers.values()];
}

/** Returns the details with which the user accepts a suggestion to create a voiceprint. */
export function voiceprintSuggestionEdit({
  display_name,
  subject,
  relation_id,
}: SpeakerReviewChoice) {
  const suggested_display_name = normalizeName(display_name);
  return {
    suggested_display_name,
    speaker_subject: subject === 'self' ? subject : ('other' as const),
    ...(relation_id && { suggested_relation_id: relation_id }),
  };
}
