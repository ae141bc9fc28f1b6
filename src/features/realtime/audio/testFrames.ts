import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';

/** Returns frames of 200 ms at 16 kHz, numbered from `first` to `last`. */
export const framesFrom = (first: number, last: number, bytes = 6400): RealtimeAudioFrame[] =>
  Array.from({ length: last - first + 1 }, (_, index) => ({
    sequence: BigInt(first + index),
    audio: new Uint8Array(bytes),
    recordingStartMs: (first + index - 1) * 200,
  }));

export const numbersOf = (frames: readonly RealtimeAudioFrame[]): number[] =>
  frames.map(({ sequence }) => Number(sequence));
