import type { GrowthFeedbackRecord } from './records.ts';

const firstPollAfterMs = 1500;
const usualIntervalMs = 15_000;
const longestIntervalMs = 60_000;

interface Polling {
  fetchUnread: () => Promise<GrowthFeedbackRecord[]>;
  /** Whether a message may be shown now. If not, no request is sent. */
  mayShow: () => boolean;
  /** Receives all unread messages about earned points. */
  take: (unread: GrowthFeedbackRecord[]) => void;
}

/**
 * Loads the unread messages about earned points at regular intervals, less often after errors. Returns a function that
 * stops this.
 */
export function pollFeedback({ fetchUnread, mayShow, take }: Polling): () => void {
  let failures = 0;
  let stopped = false;
  let next = setTimeout(poll, firstPollAfterMs);

  async function pollOnce(): Promise<void> {
    if (!mayShow()) return;
    try {
      const unread = await fetchUnread();
      // A recording may have begun during the request. The next request returns the message again.
      if (stopped || !mayShow()) return;
      failures = 0;
      take(unread);
    } catch {
      failures += 1;
    }
  }

  async function poll(): Promise<void> {
    await pollOnce();
    if (stopped) return;
    next = setTimeout(
      poll,
      Math.min(longestIntervalMs, usualIntervalMs * 2 ** Math.min(failures, 2)),
    );
  }

  return () => {
    stopped = true;
    clearTimeout(next);
  };
}
