import { archiveUnknownRecording } from '#features/continuity/afterPageLoss.ts';
import { hasEnded, statusOf } from '#features/continuity/lostRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { attachConferenceContinuityMoment } from '#features/continuity/opening/associations.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { sealWithoutAudio } from '#features/continuity/steps/seal.ts';
import { sendLostTail } from '#features/continuity/stopping/lostTail.ts';
import { recoverStop } from '#features/continuity/stopping/stopRecovery.ts';
import { activateRecordingUploadRecoveries } from '#features/upload/recovery/unsentRecordings.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isHttpError, isNotFoundError, isRefusal } from '#transport/failures/errors.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** The user whose recordings are recovered, and whether the recovery was stopped. */
export interface RecoveryWork {
  userId: number;
  isStopped: () => boolean;
}

/** Deletes what this device has stored to continue the recording, if the service has ended it. */
async function deleteIfEnded(
  managed: ManagedRecording,
  { userId, isStopped }: RecoveryWork,
): Promise<void> {
  const snapshot = await refreshSnapshot(managed);
  if (isStopped() || !hasEnded(snapshot)) return;
  const isFiled =
    snapshot.state !== RecordingState.STOPPED ||
    (await attachConferenceContinuityMoment(userId, managed.id, managed.kept.momentId));
  if (!isFiled || isStopped()) return;
  await managed.discardIfPossible();
  // Lists that were loaded earlier show the recording as running, so load them again.
  announceNewMoment();
  // Some versions of the service accept the file only after the recording has ended, so upload the file now.
  void activateRecordingUploadRecoveries(userId);
}

/** Ends a recording whose page was lost, and waits until the service has all of its sound. */
export async function finishLostRecording(
  managed: ManagedRecording,
  work: RecoveryWork,
): Promise<void> {
  try {
    if (statusOf(managed.kept) === 'toEnd') {
      managed.keepIfChanged({ audioIncomplete: true });
      await requestControl(managed, RecordingControlAction.STOP);
    }
    // If the last frames can't be sent, the upload of the copy supplies their sound later.
    await sendLostTail(managed).catch(() => {});
    await recoverStop(managed);
    const { id, generation, kept, snapshot } = managed;
    const handOff = kept.stopRecoveryHandOff;
    if (handOff && !hasEnded(snapshot)) {
      reportClientErrorThrottled('recording-continuity', 'stop_recovery_handed_off', {
        recording_id: id,
        reason: handOff.reason,
        generation: String(generation),
      });
      await sealWithoutAudio(managed);
    }
    await deleteIfEnded(managed, work);
  } catch (failure) {
    if (work.isStopped()) return;
    if (managed.resumeAbandoned && isNotFoundError(failure)) archiveUnknownRecording(managed);
    else if (isRefusal(failure)) managed.keepIfChanged({ recoveryBlocked: true });
    else if (!isHttpError(failure)) reportUnexpectedError(failure);
  }
}
