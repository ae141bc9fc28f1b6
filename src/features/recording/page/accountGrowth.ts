import { useEffect } from 'react';
import { growthApi } from '#features/growth/api.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';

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
  (): { growth?: AccountGrowth } => ({ growth: undefined }),
  (set, get, guard) => ({
    load: sessionFlight(async (): Promise<void> => {
      if (get().growth) return;
      const isSameSession = guard();
      // Without it the account is shown all the same.
      const growth = await loadAccountGrowth().catch(() => undefined);
      if (isSameSession()) set({ growth });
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
