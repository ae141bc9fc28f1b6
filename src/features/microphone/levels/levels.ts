import { clamp } from '#base/clamp.ts';

/** A full meter shows as many levels as the recorder keeps in its left half. */
export const DEFAULT_LEVEL_METER_BARS = 80;

export interface MeterBar {
  /** From 0 to 1. */
  level: number;
  /** "blank": from before the recording; "future": still to come. */
  kind: 'recorded' | 'blank' | 'future';
}

const shown = (level = 0): number => clamp(level || 0, 0, 1);

/** One level for each bar, the newest at the end. */
export const newestLevels = (levels: readonly number[], bars: number): number[] =>
  Array.from({ length: bars }, (_, bar) => shown(levels[levels.length - bars + bar]));

/** The sound up to now fills the left half, and runs out of the middle. */
export function meterBars(levels: readonly number[], bars: number): MeterBar[] {
  const middle = Math.floor(bars / 2);
  return Array.from({ length: bars }, (_, bar) => {
    const level = bar < middle ? levels[levels.length - middle + bar] : undefined;
    if (level !== undefined) return { level: shown(level), kind: 'recorded' };
    return { level: 0, kind: levels.length > 0 && bar < middle ? 'blank' : 'future' };
  });
}
