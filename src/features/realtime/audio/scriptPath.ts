/*
 * Captures sound in blocks on the page's main thread and hands each one to `takeFrame` as 16-bit
 * PCM with its level and lag. `reset` only moves a time threshold, and `flush` delivers nothing,
 * so it answers false.
 */
import { audioLevelFromSamples } from '#features/microphone/audio/levels.ts';
import { floatToPcm16 } from '#features/microphone/audio/pcm16.ts';
import type { CapturePath, TakeFrame } from './capturePath.ts';

/** For browsers without audio worklets. What is left in the buffer at the end is lost. */
export function openScriptPath(context: AudioContext, takeFrame: TakeFrame): CapturePath {
  const node = context.createScriptProcessor(4096, 1, 1);
  let resetAt = context.currentTime;
  node.onaudioprocess = ({ playbackTime, inputBuffer }) => {
    // After a reset at 5.0 s, a block with a playback time of 4.9 s is skipped.
    if (playbackTime < resetAt) return;
    const samples = inputBuffer.getChannelData(0);
    takeFrame({
      audio: floatToPcm16(samples),
      level: audioLevelFromSamples(samples),
      lagMs: Math.max(0, (context.currentTime - playbackTime) * 1000),
    });
  };
  return {
    node,
    reset: () => void (resetAt = context.currentTime),
    flush: async () => false,
    detach: () => void (node.onaudioprocess = null),
  };
}
