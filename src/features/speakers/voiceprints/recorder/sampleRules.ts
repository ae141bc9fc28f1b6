import { clamp } from '#base/clamp.ts';
import { DEFAULT_LEVEL_METER_BARS } from '#features/microphone/levels/levels.ts';
import type { VoiceprintPcmSample } from './pcm.ts';

/** The shortest and the longest duration of a voice sample, in seconds. */
export const shortestSample = 5;
export const longestSample = 30;

export const isLongEnough = ({ duration_sec }: VoiceprintPcmSample): boolean =>
  duration_sec >= shortestSample;

/** A recording with fewer loud blocks contains no voice. */
export const fewestLoudBlocks = 3;
export const isLoud = (rms: number): boolean => rms >= 0.001;

/**
 * Converts the volume of a block into a level from 0 to 1 for the level meter. The scale makes quiet voices visible,
 * too.
 */
export const levelFromRms = (rms: number): number => clamp((Math.sqrt(rms) * 190 - 6) / 94, 0, 1);

export const addLevel = (levels: readonly number[], rms: number): number[] => [
  ...levels.slice(1 - DEFAULT_LEVEL_METER_BARS),
  levelFromRms(rms),
];
