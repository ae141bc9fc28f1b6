import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type AssessVoiceprintEnrollmentSlotRequest,
  VoiceprintEnrollmentAssessmentSchema,
  type VoiceprintEnrollmentFlow,
} from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';
import type { Store } from '../store.ts';

/** How long an assessment is valid. */
const assessmentMs = 15 * 60 * 1000;

const enoughSeconds = 5;
const loudness = 0.005;
const blocksPerSecond = 10;

const share = (values: number[], isMeant: (value: number) => boolean) =>
  values.filter(isMeant).length / values.length;

/**
 * Returns what may be wrong with a recorded sample, as codes that the client knows. Only a silent sample can't be used
 * at all.
 */
function faultsOf({ audio, sampleRate }: VoiceprintAudioSample) {
  const samples = new Int16Array(audio.slice().buffer, 0, Math.floor(audio.length / 2));
  const blockLength = Math.ceil(sampleRate / blocksPerSecond);
  const peaks: number[] = [];
  for (let start = 0; start < samples.length; start += blockLength) {
    const block = samples.subarray(start, start + blockLength);
    peaks.push(block.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0) / 32_768);
  }
  const loud = peaks.filter((peak) => peak > loudness).length / blocksPerSecond;
  if (loud < 1) return ['audio_empty_silent_or_too_short'];
  return [
    ...(loud < enoughSeconds ? ['short_effective_speech'] : []),
    ...(share(peaks, (peak) => peak > loudness) < 0.5 ? ['low_speech_ratio'] : []),
    ...(share(peaks, (peak) => peak > 0.99) > 0.1 ? ['possible_clipping'] : []),
  ];
}

/**
 * Assesses a sample of an enrollment. Voiceprints with the same name are reported as possible duplicates, because this
 * service can't compare voices.
 */
export function assessSample(
  { state, collections }: Store,
  uid: number,
  { targetFeatureId, displayName }: VoiceprintEnrollmentFlow,
  { source }: AssessVoiceprintEnrollmentSlotRequest,
) {
  const faults = source.case === 'audioSample' ? faultsOf(source.value) : [];
  const namesakes = collections.voiceprints
    .of(uid)
    .filter((voiceprint) => !targetFeatureId && voiceprint.displayName === displayName);
  const reasons = namesakes.length > 0 ? [...faults, 'possible_existing_identity'] : faults;
  const isSilent = faults.includes('audio_empty_silent_or_too_short');
  return create(VoiceprintEnrollmentAssessmentSchema, {
    assessmentId: `assessment-${state.nextId('voiceprint_assessment')}`,
    action: isSilent ? 'reject' : reasons.length > 0 ? 'confirm' : 'pass',
    reasons,
    duplicateFeatureIds: namesakes.map(({ featureId }) => featureId),
    expiresAt: timestampFromMs(Date.now() + assessmentMs),
  });
}
