import { backoffDelay } from '#base/backoffDelay.ts';
import { useEffect, useState } from 'react';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { markUnsentRecordings } from '#features/upload/copies/localMarks.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const retryDelayMs = 10_000;
const retries = 2;
/** Interval for loading the list again, because no event reports that another device has paused, continued or closed. */
const lookAgainAfterMs = 5000;

/**
 * Loads the list of running recordings, and updates it while a recording is running. Returns a function that stops the
 * updates.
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
  /**
   * The moments that were being recorded when the user last came to the page. Undefined until they are listed. A
   * recording that has begun since isn't shown, because nobody may be at this device.
   */
  let momentIdsOnReturn: ReadonlySet<number> | undefined;
  const list = singleFlight(async () => {
    const { signal } = closed;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions({ signal });
    // Mark the recordings of this device first, so that they aren't shown as those of another device.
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
        ? backoffDelay(failures, retryDelayMs)
        : undefined;
    try {
      const sessions = await retry(list, delayAfter, signal);
      isAnyRunning = sessions.length > 0;
      momentIdsOnReturn ??= new Set(sessions.map(({ moment }) => moment.id));
      onListed(sessions.filter(({ moment }) => momentIdsOnReturn?.has(moment.id)));
    } catch (failure) {
      if (signal.aborted) return;
      isRefused = !isRetryableError(failure);
    }
    if (isAnyRunning && !isRefused) nextLook = setTimeout(lookAgain, lookAgainAfterMs);
  }
  // A hidden page loads the list when the user returns.
  const lookAgain = () => document.hidden || void load();

  void load();
  onFocusOrReconnect((cause) => {
    if (cause === 'user') momentIdsOnReturn = undefined;
    void load();
  }, closed.signal);
  return () => {
    closed.abort();
    attempt.abort();
    clearTimeout(nextLook);
  };
}

/** Returns the recordings that run on the user's devices, or undefined until the service has answered. */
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
