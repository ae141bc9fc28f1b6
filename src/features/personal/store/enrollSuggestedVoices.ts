/*
 * Collects recorded samples for the suggested voices that are the user's own, and gives back one
 * enrollment id for each of them. Suggestions are filtered first, then the service is asked
 * whether it supports this, and only then is the user prompted, for one voice after another. The
 * caller owns `finished` and passes it in again on a retry, so samples already recorded are not
 * asked for twice.
 */
import { voiceprintApi } from '#features/speakers/voiceprints/api.ts';
import { requestVoiceprintEnrollment } from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import type { VoiceprintOverride } from '../suggestions/actions/calls.ts';
import type { Suggestion } from '../suggestions/suggestion.ts';

/**
 * The user's correction wins over the service's guess, so a voice corrected to "self" is enrolled
 * too.
 */
const subjectOf = ({ voiceprint }: Suggestion, override?: VoiceprintOverride) =>
  override?.speaker_subject ?? voiceprint?.speaker_subject;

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

/**
 * Lets the user record samples of their own voice if it is among the suggestions. Returns the enrollment ids by
 * suggestion id.
 */
export async function enrollSuggestedVoices(
  suggestions: readonly Suggestion[],
  overrideOf: (suggestion: Suggestion) => VoiceprintOverride | undefined,
  session: AbortSignal,
  finished: Map<string, string>,
): Promise<Map<string, string>> {
  const flows = new Map<string, string>();
  const isOwnVoice = (suggestion: Suggestion) =>
    subjectOf(suggestion, overrideOf(suggestion)) === 'self';
  // Only the user can record samples now, so other people's voices are accepted without an enrollment.
  const voices = suggestions.filter(({ kind }) => kind === 'voiceprint').filter(isOwnVoice);
  if (voices.length === 0) return flows;
  const { assessed_enrollment_supported } = await voiceprintApi.getVoiceprintReviewCapabilities();
  if (!assessed_enrollment_supported) return flows;
  for (const suggestion of voices) {
    session.throwIfAborted();
    const override = overrideOf(suggestion);
    // The override is part of the key, so a changed override asks for new samples. Without one,
    // the key for suggestion "a" is `["a",null]`.
    const voice = JSON.stringify([suggestion.suggestion_id, override]);
    const flow = finished.get(voice) ?? (await enroll(suggestion, override));
    // Stored at once, so that this recording survives if a later voice in the loop fails.
    finished.set(voice, flow);
    flows.set(suggestion.suggestion_id, flow);
  }
  return flows;
}
