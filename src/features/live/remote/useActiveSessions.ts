import { growingDelay } from '#base/growingDelay.ts';
import { useEffect, useState } from 'react';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorder/activeRecordings/api.ts';
import type { ActiveRecordingSession } from '#features/recorder/activeRecordings/records.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { onReturn } from '#ui/environment/onReturn.ts';

const retryDelay = 10_000;
const retries = 2;

/** Lists until it is stopped, and anew whenever the user comes back to the page. A refusal ends it. */
function watchActiveSessions(onListed: (sessions: ActiveRecordingSession[]) => void): () => void {
  const closed = new AbortController();
  let attempt = new AbortController();
  let isRefused = false;
  const list = singleFlight(() =>
    activeRecordingsApi.listActiveRecordingSessions({ signal: closed.signal }),
  );

  async function load(): Promise<void> {
    if (isRefused) return;
    attempt.abort();
    attempt = new AbortController();
    const { signal } = attempt;
    const delayAfter = (failure: unknown, failures: number) =>
      isRetryableError(failure) && failures < retries
        ? growingDelay(failures, retryDelay)
        : undefined;
    try {
      onListed(await retry(list, delayAfter, signal));
    } catch (failure) {
      if (!signal.aborted) isRefused = !isRetryableError(failure);
    }
  }
  const loadAgain = () => void load();

  void load();
  const { signal } = closed;
  onReturn(loadAgain, signal);
  window.addEventListener('online', loadAgain, { signal });
  return () => {
    closed.abort();
    attempt.abort();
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
    const stop = watchActiveSessions((sessions) => setListed({ userId, sessions }));
    return () => {
      stop();
      setListed(undefined);
    };
  }, [enabled, userId]);
  return enabled && listed && listed.userId === userId ? listed.sessions : undefined;
}
