import '#unbuilt.ts';

/** How far the user has come in the growth programme. */
export interface AccountGrowth {
  level: number;
  /** Towards the next level, in percent. */
  progress: number;
  totalXp: number;
  /** Absent at the top level. */
  nextLevelXp?: number;
}

/** Loaded once for each user; nothing until it has arrived. */
export const useAccountGrowth = (_userId?: number): AccountGrowth | undefined => undefined;
