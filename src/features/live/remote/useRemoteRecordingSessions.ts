import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import {
  keepLocalMoments,
  locallyRecordedMomentIds,
  onLocalMomentsChange,
} from '#features/upload/copies/localMarks.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { isEnding } from './observedRecording.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import { offeredSession, runIdOf } from './offeredSession.ts';
import { useActiveSessions } from './useActiveSessions.ts';
import { useDismissedRuns } from './useDismissedRuns.ts';
import { useStateOfUser } from './useStateOfUser.ts';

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

/**
 * Returns the recording that is shown, and a function that replaces it at once. The shown recording follows `offered`, but
 * not while a dialog is open, because the user may be writing there.
 */
function useShownSession(userId?: number, offered?: ActiveRecordingSession) {
  const [shown, show] = useStateOfUser(userId, () => offered);
  const mayChange = useDialogTurn(offered !== shown);
  if (mayChange) show(offered);
  const isShown = shown !== undefined;
  useEffect(() => {
    // Reset the observer. Otherwise it would report the end of the recording again when the user returns to this page.
    if (!isShown) useRemoteRecordingObserverStore.getState().reset();
  }, [isShown]);
  return [shown, show] as const;
}

/** How long a device may be without a network before its recording is no longer shown. */
const lostRecordingDelayMs = 15_000;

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
  const [dismissedRunIds, dismissOnly] = useDismissedRuns(userId);
  const [finishedRunIds, setFinished] = useState<string[]>([]);
  const [lastOffered, setLastOffered] = useStateOfUser(
    userId,
    () => useRemoteRecordingObserverStore.getState().session,
  );

  const {
    candidates,
    session: offered,
    dismissedSession,
    producerMissing,
  } = offeredSession({
    listed,
    lastOffered: enabled ? lastOffered : undefined,
    localMomentIds,
    dismissedRunIds,
    finishedRunIds,
    hasJustRecorded: lastSavedMomentId !== undefined,
  });
  if (offered && offered !== lastOffered) setLastOffered(offered);

  // Stop showing a recording whose device has lost its connection, because the user may want to continue here.
  const awaitsSummary = useRemoteRecordingObserverStore(isEnding);
  const isLost = useLasting(producerMissing && !awaitsSummary, lostRecordingDelayMs);
  if (isLost && lastOffered) setLastOffered(undefined);

  const [shown, show] = useShownSession(userId, offered);
  // Another device may have renamed the recording since it was first shown.
  const shownAsListed = shown && listed?.find((each) => runIdOf(each) === runIdOf(shown));
  useEffect(() => {
    const { session: observed, reset } = useRemoteRecordingObserverStore.getState();
    if (observed && localMomentIds.has(observed.moment.id)) reset();
  }, [localMomentIds]);

  return {
    session: shownAsListed ?? shown,
    dismissedSession,
    producerMissing,
    dismiss(): void {
      const dismissed = shown ? [shown, ...candidates] : candidates;
      dismissOnly([...dismissedRunIds, ...dismissed.map(runIdOf)]);
      show(undefined);
    },
    reopen(): void {
      if (!dismissedSession) return;
      dismissOnly(dismissedRunIds.filter((id) => id !== runIdOf(dismissedSession)));
      setLastOffered(dismissedSession);
      show(dismissedSession);
    },
    /** Called when the user has seen the end of a recording, so that it isn't offered again. */
    finish: (runId: string) => setFinished((runIds) => [...runIds, runId]),
  };
}
