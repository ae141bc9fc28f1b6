import { singleFlight } from '#base/singleFlight.ts';
import { activityApi } from './api.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { lastWeeks } from './days.ts';

type Days = ReturnType<typeof lastWeeks>;

const requestActivity = singleFlight(
  activityApi.getActivityHeatmap,
  (days) => `${currentSessionGeneration()} ${Object.values(days).join(' ')}`,
);

/** What the user did on each day of a time that ends today; read again whenever there are more moments or fewer. */
export function useActivity(daysUntilToday: () => Days, momentCount: number) {
  const activity = useLoaded(currentSessionGeneration(), () => requestActivity(daysUntilToday()));
  const { reload, refresh } = activity;
  useRevalidation(refresh);
  useOnChange(momentCount, (before) => {
    // Several at once are the list that has come, and no news.
    const isFirstList = before === 0 && momentCount > 1;
    if (!isFirstList) void reload();
  });
  return activity;
}
