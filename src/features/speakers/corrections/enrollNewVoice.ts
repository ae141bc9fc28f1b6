/*
 * Turns a request that would create a voiceprint into one that names an existing voiceprint. The
 * enrollment prompt gets the moment, the speaker and the idempotency key of the request, and the
 * id of its result takes the place of `new_voiceprint`.
 */
import type { SpeakerCorrectionRequest } from '#models/speakers/corrections.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { voiceprintApi } from '../voiceprints/api.ts';
import { requestVoiceprintEnrollment } from '../voiceprints/enrollmentPrompt.ts';

/** Asks the user for samples of a new voice before the correction is sent, if the service can check samples. */
export async function enrollNewVoice(
  request: SpeakerCorrectionRequest,
): Promise<SpeakerCorrectionRequest> {
  const { new_voiceprint: voice, ...others } = request;
  if (!voice) return request;
  // Taken before the first wait, so that no prompt opens if the session changes while the
  // capabilities load.
  const isSameSession = sessionGuard();
  const { assessed_enrollment_supported } = await voiceprintApi.getVoiceprintReviewCapabilities();
  if (!assessed_enrollment_supported || !isSameSession()) return request;
  const { voiceprint } = await requestVoiceprintEnrollment(
    {
      source_kind: 'moment',
      moment_id: request.moment_id,
      speaker_id: request.speaker_id,
      display_name: voice.display_name,
      subject: voice.subject === 'self' ? 'self' : 'other',
      link_relation_id: voice.link_relation_id,
      idempotency_key: request.idempotency_key,
    },
    { captureOnly: true },
  );
  return { ...others, existing_feature_id: voiceprint.feature_id };
}
