import { clamp } from '#base/clamp.ts';
import type { TemporalRecall } from '#features/profile/temporalRecall.ts';

const settledWaitMs = 60_000;
/** After this number of requests, a recall that is still being prepared is requested less often. */
const frequentRequests = 24;

/** Returns how long to wait before the next request, in milliseconds. */
export function recallWait(recall: TemporalRecall | null | undefined, requests: number): number {
  if (recall?.state !== 'refreshing') return settledWaitMs;
  const hinted = 1000 * clamp(recall.retry_after_seconds || 5, 1, 300);
  return requests > frequentRequests ? Math.max(hinted, settledWaitMs) : hinted;
}
