import { type ManagedRecordingContinuity, maxResumeFailures } from './managedRecording.ts';
import { parseRecord } from './device/storedRecording.ts';

/* What becomes of a recording whose page is gone. */

/** Nobody goes on with a recording after so long. */
const forgottenAfterMs = 24 * 60 * 60_000;

export function shouldEndAfterPageLoss({
  kept,
  stopping,
  generation,
}: ManagedRecordingContinuity): boolean {
  const isToEnd = kept.endAfterPageLoss || Date.now() - kept.startedAt > forgottenAfterMs;
  return isToEnd && !stopping && generation > 0n && kept.start !== undefined;
}

const isRecoverable = ({ kept }: ManagedRecordingContinuity): boolean =>
  !kept.recoveryBlocked && !kept.backendMissing && kept.orphanedMomentId === undefined;

/** Whether the recording may be stopped for good without the user. */
export function mayEndWithoutUser(recording: ManagedRecordingContinuity): boolean {
  const isToEnd = recording.stopping || shouldEndAfterPageLoss(recording);
  return isToEnd && isRecoverable(recording) && !recording.kept.stopRecoveryHandOff;
}

/** Whether there is only to wait until the service ends the recording. */
export const isLeftToService = (recording: ManagedRecordingContinuity): boolean =>
  recording.stopping &&
  isRecoverable(recording) &&
  recording.kept.stopRecoveryHandOff !== undefined;

/** From now on only the audio of the recording is taken care of. */
export function archiveForRecovery(
  recording: ManagedRecordingContinuity,
  backendMissing = recording.kept.backendMissing,
): void {
  recording.note({ recoveryOnly: true, backendMissing });
}

export function archiveDeletedMoment(recording: ManagedRecordingContinuity, momentId: number) {
  if (momentId !== recording.kept.momentId)
    throw new Error('Recording target changed during recovery');
  recording.note({ orphanedMomentId: momentId, recoveryOnly: true });
}

/** Counts a failed attempt to go on. After the last one the recording is stopped instead. */
export function noteResumeConnectionFailure(recording: ManagedRecordingContinuity): void {
  recording.assertActive();
  const { kept } = recording;
  const resumeFailures = Math.min(kept.resumeFailures + 1, maxResumeFailures);
  const stopRequested = kept.stopRequested || resumeFailures === maxResumeFailures;
  recording.keep({ resumeFailures, stopRequested });
}

/** Learns what the uploads have noted about an archived recording. */
export function syncMediaRecoveryState({ id, key, kept }: ManagedRecordingContinuity): void {
  const stored = localStorage.getItem(key);
  if (stored === null) return;
  const record = parseRecord(id, stored);
  if (!record) throw new Error('Recording continuity identity changed during recovery');
  kept.pcmRecoveryDelivered = record.pcmRecoveryDelivered === true;
  kept.incompleteMediaRecovery = record.incompleteMediaRecovery === true;
}
