import type { GrowthHome } from '../home.ts';
import { growthDayKey } from './growthDay.ts';

/**
 * Returns the days on which the user has checked in. Only the latest changes of points are known, so older days are
 * missing.
 */
export function checkedInDays({ tasks, recent_ledger }: GrowthHome): ReadonlySet<string> {
  const checkIns = tasks
    .filter(({ task }) => task.kind === 'daily_check_in')
    .map(({ task }) => task.task_id);
  const days = recent_ledger.flatMap(({ source, adjustment, xp_delta, task_id, created_at }) => {
    const isCheckIn =
      source === 'task' && !adjustment && xp_delta > 0 && checkIns.includes(task_id ?? '');
    const time = new Date(created_at ?? '');
    return isCheckIn && !Number.isNaN(time.getTime()) ? [growthDayKey(time)] : [];
  });
  return new Set(days);
}
