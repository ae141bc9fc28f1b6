import { singleFlight } from '#base/singleFlight.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { activityApi } from './api.ts';
import type { lastWeeks } from './days.ts';

type Days = ReturnType<typeof lastWeeks>;

const requestActivity = singleFlight(
  activityApi.getActivityHeatmap,
  (days) => `${currentSessionGeneration()} ${Object.values(days).join(' ')}`,
);

/** Loads the user's activity for a range of days. It is loaded again when the number of moments changes. */
export function useActivity(daysUntilToday: () => Days, momentCount: number) {
  const activity = useLoaded(currentSessionGeneration(), () => requestActivity(daysUntilToday()));
  const { reload, refresh } = activity;
  useRevalidation(refresh);
  useOnChange(momentCount, (before) => {
    // The number changes from 0 to several when the list of moments has loaded. That isn't new activity.
    const isFirstList = before === 0 && momentCount > 1;
    if (!isFirstList) void reload();
  });
  return activity;
}
