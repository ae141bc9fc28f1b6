import { clamp } from '#base/clamp.ts';

/** A microphone delivers some noise even in a silent room, so lower values count as 0. */
const floor = 0.008;
const ceiling = 0.18;

/** Converts a root mean square to a level for a meter, from 0 to 1. */
export const audioLevelFromRms = (rms: number): number =>
  Number.isFinite(rms) ? clamp((rms - floor) / (ceiling - floor), 0, 1) : 0;

export function audioLevelFromSamples(samples: Float32Array): number {
  let squares = 0;
  for (const sample of samples) squares += sample * sample;
  return audioLevelFromRms(Math.sqrt(squares / samples.length));
}
