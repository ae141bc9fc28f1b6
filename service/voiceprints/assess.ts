import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';

const secondsEnough = 5;
const loudness = 0.005;
const blocksPerSecond = 10;

const share = (values: number[], isMeant: (value: number) => boolean) =>
  values.filter(isMeant).length / values.length;

/**
 * Returns what may be wrong with a recorded sample, as codes that the client knows. Only a silent sample can't be used
 * at all.
 */
export function assessSound({ audio, sampleRate }: VoiceprintAudioSample) {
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
    ...(loud < secondsEnough ? ['short_effective_speech'] : []),
    ...(share(peaks, (peak) => peak > loudness) < 0.5 ? ['low_speech_ratio'] : []),
    ...(share(peaks, (peak) => peak > 0.99) > 0.1 ? ['possible_clipping'] : []),
  ];
}
