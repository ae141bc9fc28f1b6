import { useEffect, useState } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { msUntilGoalDueChange } from './goalDue.ts';

/** Returns the current time. The time is updated when a goal becomes due, and when the user returns to the page. */
export function useGoalClock(goals: readonly ProfileGoal[]): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const update = () => setNow(Date.now());
    const timer = setTimeout(update, msUntilGoalDueChange(goals, Date.now()));
    const listening = new AbortController();
    onFocusOrReconnect(update, listening.signal);
    return () => {
      clearTimeout(timer);
      listening.abort();
    };
  }, [goals, now]);
  return now;
}
