import { useEffect, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { markUnsentRecordings } from '#features/upload/copies/localMarks.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

/** Interval for loading the list again, because no event reports that another device has paused, continued or closed. */
const reloadAfterMs = 5000;
const retryDelayMs = 10_000;
const retries = 2;

const delayAfter = (failure: unknown, failures: number) =>
  isRetryableError(failure) && failures < retries
    ? backoffDelay(failures, retryDelayMs)
    : undefined;

/**
 * Loads the list of running recordings, and updates it while a recording is running. Returns a function that stops the
 * updates.
 */
function watchActiveSessions(
  userId: number | undefined,
  onListed: (sessions: ActiveRecordingSession[]) => void,
): () => void {
  const watching = new AbortController();
  /** Stops the running updates, which start anew when the user or the network returns. */
  let updating = new AbortController();
  let isAnyRunning = false;
  /**
   * The moments that were being recorded when the user last came to the page. Undefined until they are listed. A
   * recording that has begun since isn't shown, because nobody may be at this device.
   */
  let momentIdsOnReturn: ReadonlySet<number> | undefined;
  const load = singleFlight(async () => {
    const { signal } = watching;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions({ signal });
    // Mark the recordings of this device first, so that they aren't shown as those of another device.
    if (userId && sessions.length > 0) await markUnsentRecordings(userId).catch(() => {});
    return sessions;
  });

  /** Loads the list now, and again every few seconds while a recording is running and the page is visible. */
  async function update(signal: AbortSignal): Promise<void> {
    do {
      try {
        const sessions = await retry(load, delayAfter, signal);
        isAnyRunning = sessions.length > 0;
        momentIdsOnReturn ??= new Set(sessions.map(({ moment }) => moment.id));
        onListed(sessions.filter(({ moment }) => momentIdsOnReturn?.has(moment.id)));
      } catch (failure) {
        if (signal.aborted) return;
        if (!isRetryableError(failure)) return stop();
      }
      await abortableDelay(reloadAfterMs, signal).catch(() => {});
    } while (isAnyRunning && !document.hidden && !signal.aborted);
  }

  function restart(): void {
    updating.abort();
    updating = new AbortController();
    void update(updating.signal);
  }

  function stop(): void {
    watching.abort();
    updating.abort();
  }

  restart();
  onFocusOrReconnect((cause) => {
    if (cause === 'user') momentIdsOnReturn = undefined;
    restart();
  }, watching.signal);
  return stop;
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
