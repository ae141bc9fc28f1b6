import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { storedTexts } from '#base/stored.ts';
import {
  keepLocalMoments,
  locallyRecordedMomentIds,
  onLocalMomentsChange,
} from '#features/recording/lifecycle/localMarks.ts';
import { ownKey } from '#transport/session/userStorage.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import type { ObservedRecording } from './observedRecording.ts';
import { offeredSession, runIdOf } from './offeredSession.ts';
import { useActiveSessions } from './useActiveSessions.ts';

const mostKept = 100;

/** Stores the ids of the runs whose live view the user has closed, as long as the tab is open. */
function dismissedRuns(userId?: number) {
  const { read, write } = storedTexts(
    ownKey('closedRuns', userId ?? 'anonymous'),
    () => window.sessionStorage,
  );
  return {
    read,
    /** Stores the newest hundred ids, and returns them. */
    keep(runIds: readonly string[]): string[] {
      const kept = [...new Set(runIds)].slice(-mostKept);
      write(kept);
      return kept;
    },
  };
}

/** Returns the ids of all moments that this device has recorded, and remembers the new ones. */
function useLocalMoments(
  recorded: readonly (number | undefined)[],
  userId?: number,
): ReadonlySet<number> {
  const ids = recorded.filter((id) => id !== undefined).join();
  const remembered = useSyncExternalStore(onLocalMomentsChange, () =>
    locallyRecordedMomentIds(userId).join(),
  );
  const all = useMemo(
    () => new Set(`${remembered},${ids}`.split(',').filter(Boolean).map(Number)),
    [ids, remembered],
  );
  useEffect(() => keepLocalMoments(userId, [...all]), [all, userId]);
  return all;
}

/** How long a device may be without a network before its recording is no longer shown. */
const patienceMs = 15_000;

/** Whether the recording has stopped, but its summary isn't finished. */
const isEnding = ({ finishing, recording }: ObservedRecording): boolean =>
  finishing || recording?.state === 'stopping' || recording?.state === 'stopped';

interface RemoteRecordings {
  enabled: boolean;
  activeMomentId?: number;
  lastSavedMomentId?: number;
  userId?: number;
}

/** Returns a recording of the same user on another device, which can be followed here. */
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
    hasJustRecorded: lastSavedMomentId !== undefined,
  });
  if (session && session !== held.session) setHeld({ userId, session });

  // Stop showing a recording whose device has lost its connection, because the user may want to continue here.
  const awaitsSummary = useRemoteRecordingObserverStore(isEnding);
  const isLost = useLasting(producerMissing && !awaitsSummary, patienceMs);
  if (isLost && held.session) setHeld({ userId, session: undefined });

  // Don't open or close the view of a recording while a dialog is open, because the user may be writing.
  const [shown, setShown] = useState({ userId, session });
  const mayChange = useDialogTurn(session !== shown.session);
  if (mayChange || shown.userId !== userId) setShown({ userId, session });
  const isShown = shown.session !== undefined;
  useEffect(() => {
    // Reset the observer. Otherwise it would report the end of the recording again when the user returns to this page.
    if (!isShown) useRemoteRecordingObserverStore.getState().reset();
  }, [isShown]);

  useEffect(() => {
    const { session: observed, reset } = useRemoteRecordingObserverStore.getState();
    if (observed && localMomentIds.has(observed.moment.id)) reset();
  }, [localMomentIds]);

  const keepDismissed = (runIds: string[]) =>
    setDismissed({ userId, runIds: dismissedRuns(userId).keep(runIds) });

  return {
    session: shown.session,
    dismissedSession,
    producerMissing,
    dismiss(): void {
      const offered = shown.session ? [shown.session, ...candidates] : candidates;
      keepDismissed([...dismissed.runIds, ...offered.map(runIdOf)]);
      setShown({ userId, session: undefined });
    },
    reopen(): void {
      if (!dismissedSession) return;
      keepDismissed(dismissed.runIds.filter((id) => id !== runIdOf(dismissedSession)));
      setHeld({ userId, session: dismissedSession });
      setShown({ userId, session: dismissedSession });
    },
    /** Called when the user has seen the end of a recording, so that it isn't offered again. */
    finish: (runId: string) => setFinished((runIds) => [...runIds, runId]),
  };
}
