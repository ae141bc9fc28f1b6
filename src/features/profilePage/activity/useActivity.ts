import { useEffect, useRef } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { activityApi } from './api.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { lastWeeks } from './days.ts';

type Days = ReturnType<typeof lastWeeks>;

const requestActivity = singleFlight(
  activityApi.getActivityHeatmap,
  (days) => `${currentSessionGeneration()} ${Object.values(days).join(' ')}`,
);

/** What the user did on each day of a time that ends today; read again whenever the key changes. */
export function useActivity(daysUntilToday: () => Days, refreshKey: number) {
  const activity = useLoaded(currentSessionGeneration(), () => requestActivity(daysUntilToday()));
  const { reload } = activity;
  const shownKey = useRef(refreshKey);
  useEffect(() => {
    if (shownKey.current === refreshKey) return;
    shownKey.current = refreshKey;
    void reload();
  }, [refreshKey, reload]);
  return activity;
}
