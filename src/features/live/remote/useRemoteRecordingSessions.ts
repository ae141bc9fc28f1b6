import { useCallback, useEffect, useMemo, useState } from 'react';
import { storedRecord } from '#base/stored.ts';
import { activeRecordingsApi } from '#features/recording/activeRecordings/api.ts';
import type { ActiveRecordingSession } from '#features/recording/activeRecordings/records.ts';
import {
  locallyRecordedMomentIds,
  markLocalRecordingOwnership,
} from '#features/recording/lifecycle/localMarks.ts';
import { retry } from '#base/retry.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

const retryDelay = 10_000;
const retries = 2;
const mostKept = 100;

const dismissedKey = (userId?: number) =>
  `vorlane.remote-recording-dismissed:${userId ?? 'anonymous'}`;

const storedList = (key: string) =>
  storedRecord(
    key,
    (stored): unknown[] => (Array.isArray(stored) ? stored : []),
    () => window.sessionStorage,
  );

const readDismissed = (userId?: number): string[] =>
  storedList(dismissedKey(userId))
    .read()
    .filter((id) => typeof id === 'string');

const newest = <Id>(ids: Id[]): Id[] => [...new Set(ids)].slice(-mostKept);

/** The recordings that run on the user's devices, read again whenever the user comes back to the page. */
function useActiveSessions(enabled: boolean, userId?: number): ActiveRecordingSession[] {
  const [listed, setListed] = useState<{ userId?: number; sessions: ActiveRecordingSession[] }>();
  useEffect(() => {
    if (!enabled) return undefined;
    let current = new AbortController();
    let hasGivenUp = false;

    async function load(): Promise<void> {
      if (hasGivenUp) return;
      current.abort();
      current = new AbortController();
      const { signal } = current;
      try {
        const sessions = await retry(
          () => activeRecordingsApi.listActiveRecordingSessions({ signal }),
          (failure, attempt) =>
            isRetryableError(failure) && attempt < retries ? retryDelay * 2 ** attempt : undefined,
          signal,
        );
        setListed({ userId, sessions });
      } catch (failure) {
        if (!signal.aborted) hasGivenUp = !isRetryableError(failure);
      }
    }
    const loadAgain = () => {
      if (document.visibilityState === 'visible') void load();
    };
    void load();
    window.addEventListener('focus', loadAgain);
    window.addEventListener('online', loadAgain);
    document.addEventListener('visibilitychange', loadAgain);
    return () => {
      current.abort();
      window.removeEventListener('focus', loadAgain);
      window.removeEventListener('online', loadAgain);
      document.removeEventListener('visibilitychange', loadAgain);
    };
  }, [enabled, userId]);
  return useMemo(
    () => (enabled && listed?.userId === userId ? (listed?.sessions ?? []) : []),
    [enabled, listed, userId],
  );
}

/** The moments that this device has recorded, among them those of the recorder. */
function useLocalMoments(recorded: (number | undefined)[], userId?: number): Set<number> {
  const ids = recorded.filter((id) => id !== undefined);
  const known = ids.join();
  const [, setReads] = useState(0);
  useEffect(() => {
    if (userId !== undefined && known)
      markLocalRecordingOwnership(userId, known.split(',').map(Number));
  }, [userId, known]);
  useEffect(() => {
    const readAgain = () => setReads((count) => count + 1);
    const events = ['storage', 'focus', 'vorlane:local-recording-ownership-changed'];
    for (const event of events) window.addEventListener(event, readAgain);
    return () => {
      for (const event of events) window.removeEventListener(event, readAgain);
    };
  }, []);
  return new Set([...ids, ...locallyRecordedMomentIds(userId)]);
}

const isRunning = ({ summary_run: { status } }: ActiveRecordingSession): boolean =>
  status === 'queued' || status === 'running';

interface RemoteRecordings {
  enabled: boolean;
  activeMomentId?: number;
  lastSavedMomentId?: number;
  userId?: number;
}

/** A recording of the same user on another device, which can be followed here. */
export function useRemoteRecordingSessions({
  enabled,
  activeMomentId,
  lastSavedMomentId,
  userId,
}: RemoteRecordings) {
  const sessions = useActiveSessions(enabled, userId);
  const localIds = useLocalMoments([activeMomentId, lastSavedMomentId], userId);
  const [dismissed, setDismissed] = useState(() => ({ userId, runIds: readDismissed(userId) }));
  if (dismissed.userId !== userId) setDismissed({ userId, runIds: readDismissed(userId) });
  const [finished, setFinished] = useState<string[]>([]);
  const [held, setHeld] = useState<{ userId?: number; session: ActiveRecordingSession }>();

  const runOf = (session: ActiveRecordingSession) => session.summary_run.run_id;
  const isRemote = (session: ActiveRecordingSession) =>
    !localIds.has(session.moment.id) && !finished.includes(runOf(session));
  const isDismissed = (session: ActiveRecordingSession) =>
    dismissed.runIds.includes(runOf(session));

  const candidates = sessions.filter(isRemote);
  const running = candidates.filter(isRunning);
  const kept = enabled && held?.userId === userId ? held?.session : undefined;
  // What is on the screen stays there until its summary is finished, though nobody lists it any more.
  const session =
    kept && isRemote(kept) && !isDismissed(kept)
      ? kept
      : running.find((each) => !isDismissed(each));
  if (session && session !== held?.session) setHeld({ userId, session });
  const dismissedSession = running.find(isDismissed);

  function keepDismissed(runIds: string[]): void {
    storedList(dismissedKey(userId)).write(runIds);
    setDismissed({ userId, runIds });
  }

  return {
    session,
    dismissedSession,
    producerMissing:
      session !== undefined && !sessions.some((each) => runOf(each) === runOf(session)),
    dismiss(): void {
      const shown = session ? [session, ...candidates] : candidates;
      keepDismissed(newest([...dismissed.runIds, ...shown.map(runOf)]));
    },
    reopen(): void {
      if (!dismissedSession) return;
      keepDismissed(dismissed.runIds.filter((id) => id !== runOf(dismissedSession)));
    },
    /** Its end was seen: it is not offered again. */
    finish: useCallback((runId: string) => setFinished((runIds) => [...runIds, runId]), []),
  };
}
