import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { voiceprintApi } from '../api.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { trackVoiceprintHistory } from '../historyStore.ts';

/** Voiceprint after a sample was saved. `registration_outcome` is undefined if old samples were deleted afterwards. */
export type RegisteredVoiceprint = Voiceprint &
  Partial<Pick<VoiceprintRegistrationResult, 'registration_outcome'>>;

const unreplaceable = () => new UserFacingError(t('onboard.replaceSelfUnavailable'));

/** Returns the ids of the samples that a new sample will replace. Throws if the voiceprint is not the user's own. */
export async function samplesToReplace(featureId: string): Promise<string[]> {
  const { subject, status, samples } = await voiceprintApi.getVoiceprint(featureId);
  if (subject !== 'self' || status !== 'active' || samples.length === 0) throw unreplaceable();
  return samples.map(({ sample_id }) => sample_id);
}

/** Deletes the samples one by one. Missing samples are ignored, because an earlier attempt may have deleted them. */
async function deleteSamples(featureId: string, sampleIds: string[]): Promise<Voiceprint> {
  let lastStored: Voiceprint | undefined;
  for (const sampleId of sampleIds) {
    try {
      lastStored = await voiceprintApi.deleteVoiceprintSample(featureId, sampleId);
    } catch (failure) {
      if (!isNotFoundError(failure)) throw failure;
    }
  }
  return lastStored ?? voiceprintApi.getVoiceprint(featureId);
}

/**
 * Creates a voiceprint from a sample, or adds the sample to a voiceprint. Old samples are deleted only after the new
 * sample is saved.
 */
export async function registerSample(
  input: VoiceprintEnrollmentInput,
  replacedSampleIds: string[],
): Promise<RegisteredVoiceprint> {
  const registered = await voiceprintApi.registerVoiceprint(input);
  trackVoiceprintHistory(registered.history_reconciliation);
  if (replacedSampleIds.length === 0) return registered;
  const { feature_id, samples } = registered;
  const hasNewSample = samples.some(({ sample_id }) => !replacedSampleIds.includes(sample_id));
  if (feature_id !== input.merge_into_feature_id || !hasNewSample) throw unreplaceable();
  return deleteSamples(feature_id, replacedSampleIds);
}
