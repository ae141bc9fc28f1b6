import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { momentsApi } from '#records/moments/api.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { attachConferenceContinuityMoment } from '#features/continuity/opening/associations.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/continuity.ts';
import type { FinishedSession } from './finishedSession.ts';

/** Whether nothing more is to come of a session that the service does not manage. */
export async function checkPlainFinish(
  session: FinishedSession,
  isListening: boolean,
): Promise<boolean> {
  const { momentId, runId, isFinalized, isEligible, options } = session;
  if (momentId && (isFinalized || !isEligible)) return true;
  if (!momentId || !runId) return !isListening || !options.isStarted;
  try {
    const { moment } = await momentsApi.getMoment(momentId);
    const isOther = moment.id !== momentId || moment.summary_run_id !== runId;
    if (isOther || moment.status === 'failed') return true;
    if (moment.realtime_finalization_accepted) session.isFinalized = session.isEligible;
    return moment.realtime_finalization_accepted || !moment.processing_generation;
  } catch (failure) {
    return !isRetryableError(failure);
  }
}

/** Whether a managed recording has ended at the service. Until then its stop is pursued. */
export async function checkManagedFinish(
  session: FinishedSession,
  continuity: ManagedRecordingContinuity,
  /** The recorder's own, while it is open. */
  socket?: WebSocket,
): Promise<boolean> {
  if (!socket) await continuity.recoverStop();
  let snapshot = await continuity.refresh();
  if (!snapshot.stopReceipt) {
    await continuity.recoverStop(socket);
    snapshot = await continuity.refresh();
  }
  const { stopReceipt, state, watermarks } = snapshot;
  const isStopped = state === RecordingState.STOPPED;
  const isCancelled = state === RecordingState.CANCELLED;
  // Another road brings the audio to the service now, and needs what this device has of it.
  if (continuity.stopRecoveryHandOff && !stopReceipt && !isStopped) return true;

  if (continuity.momentId) session.takeMoment(continuity.momentId);
  session.runId ||= continuity.runId ?? '';
  if (!isStopped && !isCancelled) return false;
  const { ownerId } = session.options;
  const isAttached =
    isCancelled ||
    ownerId === undefined ||
    (await attachConferenceContinuityMoment(ownerId, continuity.id, session.momentId));
  if (!isAttached) return false;
  session.isFinalized &&=
    session.isEligible && !continuity.incomplete && !watermarks?.fullRecordingRecoveryRequired;
  await continuity.forget();
  session.callbacks.onEnded();
  return true;
}
