import { useEffect, useState } from 'react';
import { apiFacade } from '#transport/http/facade.ts';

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
  const { level } = await apiFacade.getGrowthHome();
  return {
    level: level.current.level,
    progress: level.progress_percent,
    totalXp: level.total_xp,
    nextLevelXp: level.next?.required_xp,
  };
}

/** Loaded once for each user; nothing until it has arrived. */
export function useAccountGrowth(userId?: number): AccountGrowth | undefined {
  const [growth, setGrowth] = useState<AccountGrowth>();
  useEffect(() => {
    if (userId === undefined) return undefined;
    let current = true;
    // Without it the account is shown all the same.
    loadAccountGrowth().then(
      (loaded) => current && setGrowth(loaded),
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [userId]);
  return userId === undefined ? undefined : growth;
}
