import { useRef, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { truncate } from '#base/truncate.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { VoiceprintEnrollmentInput } from '../voiceprints/enrollmentInput.ts';
import { requestVoiceprintEnrollment } from '../voiceprints/enrollmentPrompt.ts';

/** Whose voice the file contains: a new voiceprint, or an existing one to which the sample is added. */
type Speaker = Pick<
  VoiceprintEnrollmentInput,
  'display_name' | 'subject' | 'link_relation_id' | 'merge_into_feature_id'
>;

/**
 * Uploads an audio file, and creates a voiceprint from it. A second attempt continues where the first one has failed.
 * Throws an `AbortError` if the user cancels or signs out.
 */
export function useFileEnrollment(file: File) {
  const checkpoint = useRef<UploadCheckpoint>(undefined);
  /** The request of the first attempt. Retries send the same request, so that no second voiceprint is created. */
  const [request, setRequest] = useState<VoiceprintEnrollmentInput>();

  async function buildRequest(speaker: Speaker): Promise<VoiceprintEnrollmentInput> {
    const isSameSession = sessionGuard();
    const asset = await momentAssetsApi.uploadMomentAsset(file, 'audio', {
      checkpoint: checkpoint.current,
      onCheckpoint: async (reached) => void (checkpoint.current = reached),
    });
    if (!isSameSession()) throw new DOMException('Account changed', 'AbortError');
    return {
      source_kind: 'asset',
      asset_id: asset.id,
      ...speaker,
      sample_label: truncate(file.name, longestSpeakerName),
      idempotency_key: randomUuid(),
    };
  }

  async function enroll(speaker: Speaker): Promise<VoiceprintRegistrationResult> {
    const wanted = request ?? (await buildRequest(speaker));
    setRequest(wanted);
    return (await requestVoiceprintEnrollment(wanted)).voiceprint;
  }

  return { enroll, isSent: request !== undefined };
}
