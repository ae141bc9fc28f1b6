import { useEffect } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { growthApi } from '#features/growth/api.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** How far the user has come in the growth programme. */
export interface AccountGrowth {
  level: number;
  /** Towards the next level, in percent. */
  progress: number;
  totalXp: number;
  /** Absent at the top level. */
  nextLevelXp?: number;
}

async function loadAccountGrowth(): Promise<AccountGrowth> {
  const { level } = await growthApi.getGrowthHome();
  return {
    level: level.current.level,
    progress: level.progress_percent,
    totalXp: level.total_xp,
    nextLevelXp: level.next?.required_xp,
  };
}

const useAccountGrowthStore = createSessionStore(
  (): { growth?: AccountGrowth } => ({}),
  (set, get) => ({
    load: singleFlight(async (): Promise<void> => {
      await untilIdle();
      // Without it the account is shown all the same.
      if (!get().growth) set({ growth: await loadAccountGrowth().catch(() => undefined) });
    }),
  }),
);

/** Loaded once for each user; nothing until it has arrived. */
export function useAccountGrowth(userId?: number): AccountGrowth | undefined {
  const { growth, load } = useAccountGrowthStore();
  useEffect(() => {
    if (userId !== undefined) void load();
  }, [userId, load]);
  return userId === undefined ? undefined : growth;
}
