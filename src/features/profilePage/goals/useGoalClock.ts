import { useEffect, useState } from 'react';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { msUntilGoalDueChange } from './goalDue.ts';

/** The time by which goals are due or not: looked up when one of them becomes so, and whenever the user returns. */
export function useGoalClock(goals: readonly ProfileGoal[]): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const look = () => setNow(Date.now());
    const timer = setTimeout(look, msUntilGoalDueChange(goals, Date.now()));
    const listening = new AbortController();
    onFocusOrReconnect(look, listening.signal);
    return () => {
      clearTimeout(timer);
      listening.abort();
    };
  }, [goals, now]);
  return now;
}
