import { insightsApi } from '#features/profile/api.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { ProfileInsightsStack } from './ProfileInsightsStack.tsx';
import { recallWait } from './recallWait.ts';
import { type ShownInsights, shownInsights } from './shownInsights.ts';

const insightsIntervalMs = 30_000;
/** After this number of requests, the insights are requested again only when the user returns to the page. */
const mostRequests = 10;
const failedRecallWaitMs = 30_000;
const unavailable: ShownInsights = { cards: [], status: 'unavailable' };

/**
 * Shows the latest insights, and memories of earlier months and years (the recall). Both are updated while the page is
 * visible.
 */
export function ProfileInsightsSection() {
  const time_zone = deviceTimeZone();
  const insights = useLoaded('insights', (_signal, before: ShownInsights = unavailable) =>
    insightsApi.getRecentInsights({ time_zone }).then(shownInsights, () => before),
  );
  usePolling(
    (requests) => (requests < mostRequests ? insightsIntervalMs : undefined),
    insights.refresh,
  );

  const day = useToday();
  const recall = useLoaded(day, () => insightsApi.getTemporalRecall({ day, time_zone }));
  const { value, error } = recall;
  usePolling(
    (requests) => (error ? failedRecallWaitMs : recallWait(value, requests)),
    recall.reload,
  );
  // Wait for the recall before showing the insights. The recall is above the insights, and would push them down if it
  // appeared later.
  if (value === undefined && !error) return <Skeleton variant="rows" />;
  // After a failed request, keep showing the recall, because the user may be reading it.
  const hasFailed = !value || (error && value.state === 'refreshing');
  return (
    <ProfileInsightsStack
      recall={value}
      recallState={hasFailed ? 'failed' : value.state}
      recallError={error}
      onRecallRetry={() => void recall.reload()}
      cards={insights.value?.cards ?? []}
      recentLoading={insights.loading}
      status={insights.loading ? undefined : insights.value?.status}
      onRetry={() => void insights.reload()}
    />
  );
}
