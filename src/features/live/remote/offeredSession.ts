import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';

interface Offers {
  /** All recordings on the user's devices, including this one. Undefined until the service has answered. */
  listed?: readonly ActiveRecordingSession[];
  /** The recording that was offered last, or that the user has opened again. */
  lastOffered?: ActiveRecordingSession;
  /** The ids of the moments that this device has recorded. */
  localMomentIds: ReadonlySet<number>;
  dismissedRunIds: readonly string[];
  /** The runs whose end the user has seen. */
  finishedRunIds: readonly string[];
  /**
   * Set when the user has just ended a recording on this device. The recording of another device then appears only on
   * request, because the user would mistake it for the one just ended.
   */
  hasJustRecorded?: boolean;
}

export const runIdOf = ({ summary_run }: ActiveRecordingSession): string => summary_run.run_id;

const isRunning = ({ summary_run: { status } }: ActiveRecordingSession): boolean =>
  status === 'queued' || status === 'running';

/** Returns the recording of another device to show here, and one that is shown only on request. */
export function offeredSession({
  listed,
  lastOffered,
  localMomentIds,
  dismissedRunIds,
  finishedRunIds,
  hasJustRecorded = false,
}: Offers) {
  const isOffered = (session: ActiveRecordingSession) =>
    !localMomentIds.has(session.moment.id) && !finishedRunIds.includes(runIdOf(session));
  const isDismissed = (session: ActiveRecordingSession) =>
    dismissedRunIds.includes(runIdOf(session));

  const candidates = (listed ?? []).filter(isOffered);
  const running = candidates.filter(isRunning);
  // A recording that is shown stays on the screen until its summary is finished, even if the service no longer lists
  // it.
  const isStillOffered = lastOffered && isOffered(lastOffered) && !isDismissed(lastOffered);
  const mustAsk = (each: ActiveRecordingSession) => hasJustRecorded || isDismissed(each);
  const session = isStillOffered ? lastOffered : running.find((each) => !mustAsk(each));
  return {
    candidates,
    session,
    dismissedSession: running.find(mustAsk),
    /** Whether the service no longer lists the recording, because it has ended, was deleted, or its device is lost. */
    producerMissing:
      session !== undefined &&
      listed !== undefined &&
      !listed.some((each) => runIdOf(each) === runIdOf(session)),
  };
}
