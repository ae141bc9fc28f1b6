import { useEffect, useState } from 'react';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { msUntilGoalDueChange } from './goalDue.ts';

/** Returns the current time. The time is updated when a goal becomes due, and when the user returns to the page. */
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
