import { clamp } from '#base/clamp.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { insightsApi } from '#features/profile/api.ts';
import type { TemporalRecall } from '#features/profile/temporalRecall.ts';
import type { RecallState } from './ProfileInsightsStack.tsx';

export interface ShownRecall {
  recall?: TemporalRecall | null;
  state: RecallState;
  error?: unknown;
}

/** Everything here is in milliseconds. */
const settledWait = 60_000;
const failedWait = 30_000;
const afterMidnight = 50;
/** So often in a row the service may still be preparing before it is asked less often. */
const patience = 24;

/** How long to wait for the next answer, after one that came `preparing` times in a row without a result. */
export function recallWait(recall: TemporalRecall | null, preparing: number): number {
  if (recall?.state !== 'refreshing') return settledWait;
  const hinted = 1000 * clamp(recall.retry_after_seconds || 5, 1, 300);
  return preparing > patience ? Math.max(hinted, settledWait) : hinted;
}

export function untilTomorrow(now: Date): number {
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1);
  return midnight.getTime() - now.getTime() + afterMidnight;
}

const getRecall = sessionFlight(
  (day: string, time_zone: string) => insightsApi.getTemporalRecall({ day, time_zone }),
  (day, timeZone) => `${day} ${timeZone}`,
);

const today = () => ({ day: isoDayKey(new Date()), zone: deviceTimeZone() });

/** Keeps what today brings to mind fresh while somebody looks at the page. Returns what stops it. */
export function watchTemporalRecall(show: (shown: ShownRecall) => void): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  let isLoading = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let asked = { day: '', zone: '' };
  let preparing = 0;
  let isSettled = false;

  function schedule(delay: number): void {
    clearTimeout(timer);
    if (signal.aborted || document.hidden) return;
    timer = setTimeout(load, Math.min(delay, untilTomorrow(new Date())));
  }
  const isToday = () => today().day === asked.day && today().zone === asked.zone;

  async function load(): Promise<void> {
    if (isLoading || signal.aborted || document.hidden) return;
    isLoading = true;
    clearTimeout(timer);
    if (!isToday()) {
      asked = today();
      preparing = 0;
      isSettled = false;
      show({ state: 'idle' });
    }
    try {
      const recall = await getRecall(asked.day, asked.zone);
      if (signal.aborted) return;
      if (!isToday()) return schedule(0);
      preparing = recall?.state === 'refreshing' ? preparing + 1 : 0;
      isSettled = recall !== null && recall.state !== 'refreshing';
      show({ recall, state: recall?.state ?? 'failed' });
      schedule(recallWait(recall, preparing));
    } catch (error) {
      if (signal.aborted) return;
      // What somebody may be reading stays while the connection is gone.
      if (!isSettled) show({ state: 'failed', error });
      schedule(failedWait);
    } finally {
      isLoading = false;
    }
  }

  void load();
  signal.addEventListener('abort', () => clearTimeout(timer));
  onFocusOrReconnect(() => void load(), signal);
  const rest = () => document.hidden && clearTimeout(timer);
  document.addEventListener('visibilitychange', rest, { signal });
  return () => ended.abort();
}
