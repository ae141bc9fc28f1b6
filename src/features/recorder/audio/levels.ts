/** How loud sound is for a meter, from 0 to 1. Silence is never quite silent: it ends at the floor. */
export const audioLevelFromRms = (rms: number, floor = 0.008, ceiling = 0.18): number =>
  Number.isFinite(rms) && ceiling > floor
    ? Math.min(1, Math.max(0, (rms - floor) / (ceiling - floor)))
    : 0;

export function audioLevelFromSamples(
  samples: Float32Array,
  floor?: number,
  ceiling?: number,
): number {
  let squares = 0;
  for (const sample of samples) squares += sample * sample;
  return audioLevelFromRms(Math.sqrt(squares / samples.length), floor, ceiling);
}
