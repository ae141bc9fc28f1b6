import { useEffect } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { growthApi } from './api.ts';
import type { GrowthHome } from './home.ts';

/** How far the user has come in the growth programme. */
export interface AccountGrowth {
  level: number;
  /** Towards the next level, in percent. */
  progress: number;
  totalXp: number;
  /** Absent at the top level. */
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
        // Without it the account is shown all the same.
        if (!get().growth) await readHome().catch(() => {});
      }),
    };
  },
);

/** What the growth programme tells of the user. The account shows the same level from then on. */
export const readGrowthHome = (): Promise<GrowthHome> =>
  useAccountGrowthStore.getState().readHome();

/** Nothing until it has arrived. */
export function useAccountGrowth(userId?: number): AccountGrowth | undefined {
  const { growth, load } = useAccountGrowthStore();
  useEffect(() => {
    if (userId !== undefined) void load();
  }, [userId, load]);
  return userId === undefined ? undefined : growth;
}
