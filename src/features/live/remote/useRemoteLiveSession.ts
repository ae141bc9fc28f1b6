import { useEffect, useEffectEvent } from 'react';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { EMPTY_CONFERENCE_LIVE_STATE } from '../events/liveState.ts';
import { isEnding } from './observedRecording.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import { remoteStatus } from './remoteStatus.ts';

export interface RemoteLiveSession {
  session: ActiveRecordingSession;
  /** Set when the service no longer lists the recording, because it has ended, was deleted, or its device is lost. */
  producerMissing?: boolean;
  onEnded: (run: SummaryRun, detail: MomentDetail) => void;
  onExit: () => void;
  /** Called when the recording was deleted, so the user can't return to it. */
  onGone: () => void;
}

/**
 * Calls `onDeleted` if the moment of a recording no longer exists. The observer notices this only at its next request,
 * so the moment is requested when the service no longer lists the recording.
 */
function useDeletionCheck(momentId: number, producerMissing: boolean, onDeleted: () => void): void {
  const reportDeletion = useEffectEvent(onDeleted);
  useEffect(() => {
    if (!producerMissing) return undefined;
    let isShown = true;
    momentsApi.getMoment(momentId).catch((failure: unknown) => {
      if (isShown && isNotFoundError(failure)) reportDeletion();
    });
    return () => void (isShown = false);
  }, [producerMissing, momentId]);
}

/** Follows a recording of another device, even while the user is on another page, and reports its end on this page. */
export function useRemoteLiveSession({
  session,
  producerMissing = false,
  onEnded,
  onExit,
  onGone,
}: RemoteLiveSession) {
  const observed = useRemoteRecordingObserverStore();
  const { observe, reset } = observed;
  useEffect(() => void observe(session), [observe, session]);

  // The observer may still hold the recording that was followed before.
  const isFollowed = observed.runId === session.summary_run.run_id;
  const completed = isFollowed ? observed.completed : undefined;
  const end = useEffectEvent(onEnded);
  useEffect(() => {
    if (completed) end(completed.run, completed.detail);
  }, [completed]);

  function leave(): void {
    reset();
    onExit();
  }
  const leaveDeleted = useEffectEvent(onGone);
  const isDeleted = isFollowed && observed.deleted;
  useEffect(() => {
    if (isDeleted) leaveDeleted();
  }, [isDeleted]);
  useDeletionCheck(session.moment.id, producerMissing, onGone);

  const online = useOnlineState();
  const failed = isFollowed && observed.failed;
  return {
    live: isFollowed ? observed.live : EMPTY_CONFERENCE_LIVE_STATE,
    failed,
    status: remoteStatus({
      recording: isFollowed ? observed.recording : session.recording,
      finishing: isFollowed && isEnding(observed),
      lost: failed || producerMissing || !online,
    }),
    retry: () => observe(session, true),
    leave,
  };
}
