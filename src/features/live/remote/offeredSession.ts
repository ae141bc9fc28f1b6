import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';

interface Offers {
  /** Everything that runs on the user's devices, this one included. Absent until the service has told. */
  listed?: readonly ActiveRecordingSession[];
  /** What was shown last. */
  held?: ActiveRecordingSession;
  /** The moments that this device has recorded. */
  localMomentIds: ReadonlySet<number>;
  dismissedRunIds: readonly string[];
  /** The runs whose end the user has seen. */
  finishedRunIds: readonly string[];
  /** Whoever has just ended a recording here would take another one for it. */
  hasJustRecorded?: boolean;
}

export const runIdOf = ({ summary_run }: ActiveRecordingSession): string => summary_run.run_id;

const isRunning = ({ summary_run: { status } }: ActiveRecordingSession): boolean =>
  status === 'queued' || status === 'running';

/** Which recording of another device is shown here, and which one the user may come back to. */
export function offeredSession({
  listed,
  held,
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
  // What is on the screen stays there until its summary is finished, though nobody lists it any more.
  const isHeld = held && isOffered(held) && !isDismissed(held);
  const mustAsk = (each: ActiveRecordingSession) => hasJustRecorded || isDismissed(each);
  const session = isHeld ? held : running.find((each) => !mustAsk(each));
  return {
    candidates,
    session,
    dismissedSession: running.find(mustAsk),
    /** The service no longer hears of the device that records. */
    producerMissing:
      session !== undefined &&
      listed !== undefined &&
      !listed.some((each) => runIdOf(each) === runIdOf(session)),
  };
}
