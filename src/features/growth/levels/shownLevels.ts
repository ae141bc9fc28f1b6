import type { GrowthHome } from '../home.ts';

/** The levels that are in force, from the lowest up. */
export const activeLevels = ({ levels }: Pick<GrowthHome, 'levels'>): GrowthHome['levels'] =>
  levels.filter(({ active }) => active).toSorted((one, other) => one.level - other.level);

export type LevelState = 'current' | 'reached' | 'locked';

/** How far the user is from a level. */
export function levelState(level: number, current: number): LevelState {
  if (level === current) return 'current';
  return level < current ? 'reached' : 'locked';
}
