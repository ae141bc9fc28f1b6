import { clamp } from '#base/clamp.ts';
import { DEFAULT_LEVEL_METER_BARS } from '#features/microphone/levels/levels.ts';

/** In seconds. */
export const shortestSample = 5;
export const longestSample = 30;

/** Fewer blocks of sound than this are no voice. */
export const fewestLoudBlocks = 3;
export const isLoud = (rms: number): boolean => rms >= 0.001;

/** For the level meter, from 0 to 1. A quiet voice shows well too. */
export const levelFromRms = (rms: number): number => clamp((Math.sqrt(rms) * 190 - 6) / 94, 0, 1);

export const addLevel = (levels: readonly number[], rms: number): number[] => [
  ...levels.slice(1 - DEFAULT_LEVEL_METER_BARS),
  levelFromRms(rms),
];
