import { voiceprintApi } from '#features/speakers/voiceprints/api.ts';
import { requestVoiceprintEnrollment } from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import type { VoiceprintOverride } from '../suggestions/actions/calls.ts';
import type { Suggestion } from '../suggestions/suggestion.ts';

const isOwnVoice = ({ kind, voiceprint }: Suggestion, override?: VoiceprintOverride): boolean =>
  kind === 'voiceprint' && (override?.speaker_subject ?? voiceprint?.speaker_subject) === 'self';

/** Lets the user record samples of their own voice. Returns the id of the enrollment. */
async function enroll(
  { voiceprint: voice, action, target_resource_id }: Suggestion,
  override?: VoiceprintOverride,
): Promise<string> {
  const occurrence = voice?.occurrences[0];
  if (!occurrence) throw new Error('Missing voiceprint source');
  const { flowId } = await requestVoiceprintEnrollment({
    source_kind: 'moment',
    moment_id: occurrence.moment_id,
    speaker_id: occurrence.speaker_id,
    display_name: override?.suggested_display_name || voice.suggested_display_name,
    subject: 'self',
    link_relation_id: (override ?? voice).suggested_relation_id,
    merge_into_feature_id: action === 'merge_into_resource' ? target_resource_id : undefined,
  });
  if (!flowId) throw new Error('Missing assessed enrollment');
  return flowId;
}

/** Creates the functions that enroll the user's own voice before a suggestion with this voice is accepted. */
export function createVoiceEnrollments(session: AbortSignal) {
  /**
   * Ids of finished enrollments, by suggestion and its changes. They are used again after a failed request, so that the
   * user needn't record the samples twice.
   */
  const finishedIds = new Map<string, string>();

  return {
    forgetFinished: (): void => finishedIds.clear(),

    /**
     * Lets the user record samples of their own voice if it is among the suggestions. Returns the enrollment ids by
     * suggestion id.
     */
    async enrollOwnVoice(
      suggestions: readonly Suggestion[],
      overrideOf: (suggestion: Suggestion) => VoiceprintOverride | undefined,
    ): Promise<Map<string, string>> {
      const enrollmentIds = new Map<string, string>();
      // Only the user can record samples now, so other people's voices are accepted without an enrollment.
      const ownVoices = suggestions.filter((each) => isOwnVoice(each, overrideOf(each)));
      if (ownVoices.length === 0) return enrollmentIds;
      const capabilities = await voiceprintApi.getVoiceprintReviewCapabilities();
      if (!capabilities.assessed_enrollment_supported) return enrollmentIds;
      for (const suggestion of ownVoices) {
        session.throwIfAborted();
        const override = overrideOf(suggestion);
        const key = JSON.stringify([suggestion.suggestion_id, override]);
        const id = finishedIds.get(key) ?? (await enroll(suggestion, override));
        finishedIds.set(key, id);
        enrollmentIds.set(suggestion.suggestion_id, id);
      }
      return enrollmentIds;
    },
  };
}
