import { backoffDelay } from '#base/backoffDelay.ts';
import { useEffect, useState } from 'react';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { markUnsentRecordings } from '#features/recording/lifecycle/localMarks.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const retryDelay = 10_000;
const retries = 2;
/** Of a device that was closed in the middle, only the list tells. */
const lookAgainAfterMs = 15_000;

/**
 * Lists until it is stopped: anew whenever the user comes back to the page, and while something runs, again and again. A
 * refusal ends it.
 */
function watchActiveSessions(
  userId: number | undefined,
  onListed: (sessions: ActiveRecordingSession[]) => void,
): () => void {
  const closed = new AbortController();
  let attempt = new AbortController();
  let isRefused = false;
  let isAnyRunning = false;
  let nextLook: ReturnType<typeof setTimeout> | undefined;
  const list = singleFlight(async () => {
    const { signal } = closed;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions({ signal });
    // Nobody takes for another device's what this one has recorded.
    if (userId && sessions.length > 0) await markUnsentRecordings(userId).catch(() => {});
    return sessions;
  });

  async function load(): Promise<void> {
    if (isRefused) return;
    attempt.abort();
    clearTimeout(nextLook);
    attempt = new AbortController();
    const { signal } = attempt;
    const delayAfter = (failure: unknown, failures: number) =>
      isRetryableError(failure) && failures < retries
        ? backoffDelay(failures, retryDelay)
        : undefined;
    try {
      const sessions = await retry(list, delayAfter, signal);
      isAnyRunning = sessions.length > 0;
      onListed(sessions);
    } catch (failure) {
      if (signal.aborted) return;
      isRefused = !isRetryableError(failure);
    }
    if (isAnyRunning && !isRefused) nextLook = setTimeout(lookAgain, lookAgainAfterMs);
  }
  const loadAgain = () => void load();
  // A hidden page looks when it is seen again.
  const lookAgain = () => document.hidden || loadAgain();

  void load();
  onFocusOrReconnect(loadAgain, closed.signal);
  return () => {
    closed.abort();
    attempt.abort();
    clearTimeout(nextLook);
  };
}

/** The recordings that run on the user's devices, once the service has told. */
export function useActiveSessions(
  enabled: boolean,
  userId?: number,
): ActiveRecordingSession[] | undefined {
  const [listed, setListed] = useState<{ userId?: number; sessions: ActiveRecordingSession[] }>();
  useEffect(() => {
    if (!enabled) return undefined;
    const stop = watchActiveSessions(userId, (sessions) => setListed({ userId, sessions }));
    return () => {
      stop();
      setListed(undefined);
    };
  }, [enabled, userId]);
  return enabled && listed && listed.userId === userId ? listed.sessions : undefined;
}
