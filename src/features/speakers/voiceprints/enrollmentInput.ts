import type { MessageInitShape } from '@bufbuild/protobuf';
import type { VoiceprintSample } from '#models/speakers/voiceprint.ts';
import type { RegisterVoiceprintRequestSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';

interface MomentVoice {
  source_kind: 'moment';
  moment_id: number;
  speaker_id: string;
}

interface UploadedVoice {
  source_kind: 'asset';
  asset_id: number;
  /** Sections in which the person speaks. Undefined for the whole file. */
  segments?: { start_ms: number; end_ms: number }[];
}

interface RecordedVoice {
  source_kind?: undefined;
  /** Mono, with 16 bits per sample, little-endian. */
  pcm: Uint8Array;
  sample_rate: number;
}

/** Voice sample for a new or existing voiceprint, with the person to whom the voice belongs. */
export type VoiceprintEnrollmentInput = (MomentVoice | UploadedVoice | RecordedVoice) & {
  /** Describes a recording from the microphone. */
  source?: VoiceprintSample['source'];
  scene?: VoiceprintSample['scene'];
  sample_label?: string;
  /** The same for every attempt, so that a retry doesn't create a second voiceprint. */
  idempotency_key?: string;
  display_name?: string;
  subject?: 'self' | 'other';
  /** Id of the person to whom the voice belongs, if this person is among the people around the user. */
  link_relation_id?: string;
  /** Id of the voiceprint to which the sample is added. */
  merge_into_feature_id?: string;
};

type SampleSource = NonNullable<MessageInitShape<typeof RegisterVoiceprintRequestSchema>['source']>;

/**
 * Returns the audio data, or a reference with which the service finds the sample. `recorded` describes a recording from
 * the microphone.
 */
export function sampleSource(
  input: VoiceprintEnrollmentInput,
  recorded?: Pick<VoiceprintAudioSample, 'source' | 'scene'>,
): SampleSource {
  if (input.source_kind === 'moment') {
    const momentId = BigInt(input.moment_id);
    return { case: 'fromMoment', value: { momentId, speakerId: input.speaker_id } };
  }
  if (input.source_kind === 'asset') {
    const segments = (input.segments ?? []).map(({ start_ms, end_ms }) => ({
      startMs: BigInt(start_ms),
      endMs: BigInt(end_ms),
    }));
    return { case: 'fromAsset', value: { assetId: BigInt(input.asset_id), segments } };
  }
  const { pcm: audio, sample_rate: sampleRate } = input;
  return { case: 'audioSample', value: { audio, encoding: 'pcm_s16le', sampleRate, ...recorded } };
}
