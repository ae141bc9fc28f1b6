import { createAudioContext } from '#features/microphone/audio/context.ts';
import type { VoiceprintPcmSample } from './pcm.ts';

/**
 * Plays a sample once, and returns a function that stops it. `onEnded` is called when the sample has ended or was
 * stopped.
 */
export function playPcm(
  { pcm, sample_rate }: VoiceprintPcmSample,
  onEnded: () => void,
): () => void {
  const context = createAudioContext({ sampleRate: sample_rate });
  if (!context) {
    onEnded();
    return () => {};
  }
  const samples = Float32Array.from(new Int16Array(pcm.buffer), (word) => word / 32_768);
  const buffer = context.createBuffer(1, samples.length, sample_rate);
  buffer.copyToChannel(samples, 0);
  const player = new AudioBufferSourceNode(context, { buffer });
  player.connect(context.destination);
  player.onended = () => {
    void context.close().catch(() => {});
    onEnded();
  };
  player.start();
  void context.resume();
  return () => player.stop();
}
