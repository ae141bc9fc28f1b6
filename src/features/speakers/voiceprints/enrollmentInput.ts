import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RegisterVoiceprintRequestSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';
import type { VoiceprintSample } from '#models/speakers/voiceprint.ts';

/** A speaker of a moment. */
interface MomentVoice {
  source_kind: 'moment';
  moment_id: number;
  speaker_id: string;
}

/** An uploaded recording. */
interface UploadedVoice {
  source_kind: 'asset';
  asset_id: number;
  /** The parts in which the voice is heard; absent for the whole. */
  segments?: { start_ms: number; end_ms: number }[];
}

/** What the microphone heard. */
interface RecordedVoice {
  source_kind?: undefined;
  /** One channel of 16 bits, little-endian. */
  pcm: Uint8Array;
  sample_rate: number;
}

/** A voice that becomes a voiceprint, or a sample of one, and whose it is. */
export type VoiceprintEnrollmentInput = (MomentVoice | UploadedVoice | RecordedVoice) & {
  /** Of what the microphone heard. */
  source?: VoiceprintSample['source'];
  scene?: VoiceprintSample['scene'];
  sample_label?: string;
  /** The same for every try, so that no second voiceprint comes of them. */
  idempotency_key?: string;
  display_name?: string;
  subject?: 'self' | 'other';
  /** The person of the user's relations. */
  link_relation_id?: string;
  /** The voiceprint that gets the sample. */
  merge_into_feature_id?: string;
};

type SampleSource = NonNullable<MessageInitShape<typeof RegisterVoiceprintRequestSchema>['source']>;

/** The sample, or where the service finds it. `recorded` tells more about one from the microphone. */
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
