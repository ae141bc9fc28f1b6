import { clamp } from '#base/clamp.ts';

/** The left half of a full meter has room for all levels that the recorder keeps. */
export const DEFAULT_LEVEL_METER_BARS = 80;

export interface MeterBar {
  /** A value from 0 to 1. */
  level: number;
  /** "blank" is the time before the recording, "future" the time after now. */
  kind: 'recorded' | 'blank' | 'future';
}

const shown = (level = 0): number => clamp(level || 0, 0, 1);

/** Returns a level for each bar, the newest at the end. */
export const newestLevels = (levels: readonly number[], bars: number): number[] =>
  Array.from({ length: bars }, (_, bar) => shown(levels[levels.length - bars + bar]));

/** Returns the bars of a meter. The left half shows the sound until now, and the right half is empty. */
export function meterBars(levels: readonly number[], bars: number): MeterBar[] {
  const middle = Math.floor(bars / 2);
  return Array.from({ length: bars }, (_, bar) => {
    const level = bar < middle ? levels[levels.length - middle + bar] : undefined;
    if (level !== undefined) return { level: shown(level), kind: 'recorded' };
    return { level: 0, kind: levels.length > 0 && bar < middle ? 'blank' : 'future' };
  });
}
