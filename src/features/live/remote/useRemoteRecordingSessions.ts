import { useEffect, useState } from 'react';
import { dismissedRuns } from './dismissedRuns.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import { offeredSession, runIdOf } from './offeredSession.ts';
import { useActiveSessions } from './useActiveSessions.ts';
import { useLocalMoments } from './useLocalMoments.ts';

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
  const listed = useActiveSessions(enabled, userId);
  const localMomentIds = useLocalMoments([activeMomentId, lastSavedMomentId], userId);
  const readDismissed = () => ({ userId, runIds: dismissedRuns(userId).read() });
  const [dismissed, setDismissed] = useState(readDismissed);
  if (dismissed.userId !== userId) setDismissed(readDismissed());
  const [finishedRunIds, setFinished] = useState<string[]>([]);
  const [held, setHeld] = useState(() => ({
    userId,
    session: useRemoteRecordingObserverStore.getState().session,
  }));

  const { candidates, session, dismissedSession, producerMissing } = offeredSession({
    listed,
    held: enabled && held.userId === userId ? held.session : undefined,
    localMomentIds,
    dismissedRunIds: dismissed.runIds,
    finishedRunIds,
  });
  if (session && session !== held.session) setHeld({ userId, session });

  useEffect(() => {
    const { session: observed, reset } = useRemoteRecordingObserverStore.getState();
    if (observed && localMomentIds.has(observed.moment.id)) reset();
  }, [localMomentIds]);

  const keepDismissed = (runIds: string[]) =>
    setDismissed({ userId, runIds: dismissedRuns(userId).keep(runIds) });

  return {
    session,
    dismissedSession,
    producerMissing,
    dismiss(): void {
      const shown = session ? [session, ...candidates] : candidates;
      keepDismissed([...dismissed.runIds, ...shown.map(runIdOf)]);
    },
    reopen(): void {
      if (dismissedSession)
        keepDismissed(dismissed.runIds.filter((id) => id !== runIdOf(dismissedSession)));
    },
    /** Its end was seen: it is not offered again. */
    finish(runId: string): void {
      setFinished((runIds) => [...runIds, runId]);
      const { runId: observed, reset } = useRemoteRecordingObserverStore.getState();
      // Otherwise its end would be told again at the next visit.
      if (observed === runId) reset();
    },
  };
}
