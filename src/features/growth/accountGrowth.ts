import { useEffect } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { growthApi } from './api.ts';
import type { GrowthHome } from './home.ts';

/** The user's level and points, as the account menu shows them. */
export interface AccountGrowth {
  level: number;
  /** Progress towards the next level, in percent. */
  progress: number;
  totalXp: number;
  /** Undefined at the highest level. */
  nextLevelXp?: number;
}

const accountGrowthOf = ({ level }: GrowthHome): AccountGrowth => ({
  level: level.current.level,
  progress: level.progress_percent,
  totalXp: level.total_xp,
  nextLevelXp: level.next?.required_xp,
});

const useAccountGrowthStore = createSessionStore(
  (): { growth?: AccountGrowth } => ({}),
  (set, get) => {
    async function readHome(): Promise<GrowthHome> {
      const home = await growthApi.getGrowthHome();
      set({ growth: accountGrowthOf(home) });
      return home;
    }
    return {
      readHome,
      load: singleFlight(async (): Promise<void> => {
        await untilIdle();
        // If the request fails, the account menu shows no level.
        if (!get().growth) await readHome().catch(() => {});
      }),
    };
  },
);

/** Loads the user's state in the growth program, and updates the level in the account menu. */
export const readGrowthHome = (): Promise<GrowthHome> =>
  useAccountGrowthStore.getState().readHome();

/** Returns undefined until the level has loaded. */
export function useAccountGrowth(userId?: number): AccountGrowth | undefined {
  const { growth, load } = useAccountGrowthStore();
  useEffect(() => {
    if (userId !== undefined) void load();
  }, [userId, load]);
  return userId === undefined ? undefined : growth;
}
