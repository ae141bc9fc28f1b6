import type { GrowthFeedbackRecord } from './records.ts';

const firstLookAfterMs = 1500;
const usualInterval = 15_000;
const longestInterval = 60_000;

interface Polling {
  fetchUnread: () => Promise<GrowthFeedbackRecord[]>;
  /** Whether something may be shown now; else nothing is asked for. */
  mayShow: () => boolean;
  /** Gets what is not read, and takes the first that it has not shown yet. */
  take: (unread: GrowthFeedbackRecord[]) => void;
}

/** Looks again and again for what the user has earned, more seldom where that fails. Returns what stops it. */
export function pollFeedback({ fetchUnread, mayShow, take }: Polling): () => void {
  let failures = 0;
  let stopped = false;
  let next = setTimeout(look, firstLookAfterMs);

  async function lookOnce(): Promise<void> {
    if (!mayShow()) return;
    try {
      const unread = await fetchUnread();
      // What has begun meanwhile must not be disturbed either: the next look brings the same again.
      if (stopped || !mayShow()) return;
      failures = 0;
      take(unread);
    } catch {
      failures += 1;
    }
  }

  async function look(): Promise<void> {
    await lookOnce();
    if (stopped) return;
    next = setTimeout(look, Math.min(longestInterval, usualInterval * 2 ** Math.min(failures, 2)));
  }

  return () => {
    stopped = true;
    clearTimeout(next);
  };
}
