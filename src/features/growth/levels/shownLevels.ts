/*
 * Sorts out which levels count and where a level stands relative to the user's current one;
 * inactive levels are dropped before sorting, and the source array stays unchanged.
 */
import type { GrowthHome } from '../home.ts';

/** Returns the active levels, lowest first. */
export const activeLevels = ({ levels }: Pick<GrowthHome, 'levels'>): GrowthHome['levels'] =>
  levels.filter(({ active }) => active).toSorted((one, other) => one.level - other.level);

export type LevelState = 'current' | 'reached' | 'locked';

export function levelState(level: number, current: number): LevelState {
  if (level === current) return 'current';
  return level < current ? 'reached' : 'locked';
}
