import { clamp } from '#base/clamp.ts';

/** Silence is never quite silent. */
const floor = 0.008;
const ceiling = 0.18;

/** How loud sound is for a meter, from 0 to 1. */
export const audioLevelFromRms = (rms: number): number =>
  Number.isFinite(rms) ? clamp((rms - floor) / (ceiling - floor), 0, 1) : 0;

export function audioLevelFromSamples(samples: Float32Array): number {
  let squares = 0;
  for (const sample of samples) squares += sample * sample;
  return audioLevelFromRms(Math.sqrt(squares / samples.length));
}
