import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { voiceprintApi } from '../api.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { trackVoiceprintHistory } from '../historyStore.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';

/** Absent where older samples were taken away after the registration. */
export type RegisteredVoiceprint = Voiceprint &
  Partial<Pick<VoiceprintRegistrationResult, 'registration_outcome'>>;

const unreplaceable = () => new UserFacingError(t('onboard.replaceSelfUnavailable'));

/** The samples that a new one will replace. Only the user's own voiceprint can be replaced. */
export async function samplesToReplace(featureId: string): Promise<string[]> {
  const { subject, status, samples } = await voiceprintApi.getVoiceprint(featureId);
  if (subject !== 'self' || status !== 'active' || samples.length === 0) throw unreplaceable();
  return samples.map(({ sample_id }) => sample_id);
}

/** Takes samples away one by one. An earlier try may have got some of them. */
async function deleteSamples(featureId: string, sampleIds: string[]): Promise<Voiceprint> {
  let left: Voiceprint | undefined;
  for (const sampleId of sampleIds) {
    try {
      left = await voiceprintApi.deleteVoiceprintSample(featureId, sampleId);
    } catch (failure) {
      if (!isNotFoundError(failure)) throw failure;
    }
  }
  return left ?? voiceprintApi.getVoiceprint(featureId);
}

/** Makes a voiceprint of a sample, or adds it to one. The samples that it replaces go only when the new one is there. */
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
