import { hasEnded, type ManagedRecording, maxResumeFailures } from './managedRecording.ts';
import { parseRecord } from './device/storedRecording.ts';

/* Rules for recordings whose page was closed, reloaded or killed. */

/** A recording that began longer ago than this is ended instead of continued. */
const forgottenAfterMs = 24 * 60 * 60_000;

export function shouldEndAfterPageLoss(managed: ManagedRecording): boolean {
  const { kept, stopping, generation, snapshot } = managed;
  if (stopping || hasEnded(snapshot) || generation === 0n || !kept.start) return false;
  return kept.endAfterPageLoss || Date.now() - kept.startedAt > forgottenAfterMs;
}

const isRecoverable = ({ kept }: ManagedRecording): boolean =>
  !kept.recoveryBlocked && !kept.backendMissing && kept.orphanedMomentId === undefined;

/** Whether this device may end the recording now, without the user. */
export function mayEndWithoutUser(managed: ManagedRecording): boolean {
  const isToEnd = managed.stopping || shouldEndAfterPageLoss(managed);
  return isToEnd && isRecoverable(managed) && !managed.kept.stopRecoveryHandOff;
}

/** Whether the service ends or has ended the recording without the audio that it still lacks. */
export function isHandedOff(managed: ManagedRecording): boolean {
  const { kept, stopping, snapshot } = managed;
  const isLeft = stopping ? kept.stopRecoveryHandOff !== undefined : hasEnded(snapshot);
  return isLeft && isRecoverable(managed);
}

/** Marks the recording so that it is never continued. The audio on this device is still uploaded. */
export function archiveForRecovery(
  managed: ManagedRecording,
  backendMissing = managed.kept.backendMissing,
): void {
  managed.note({ recoveryOnly: true, backendMissing });
}

export function archiveDeletedMoment(managed: ManagedRecording, momentId: number) {
  if (momentId !== managed.kept.momentId)
    throw new Error('Recording target changed during recovery');
  managed.note({ orphanedMomentId: momentId, recoveryOnly: true });
}

/**
 * Counts a failed attempt to continue the recording. After the last allowed attempt, the recording is stopped instead.
 */
export function noteResumeConnectionFailure(managed: ManagedRecording): void {
  managed.assertActive();
  const { kept } = managed;
  const resumeFailures = Math.min(kept.resumeFailures + 1, maxResumeFailures);
  const stopRequested = kept.stopRequested || resumeFailures === maxResumeFailures;
  managed.keep({ resumeFailures, stopRequested });
}

/** Reads from local storage whether the audio of a recording has been uploaded. */
export function syncMediaRecoveryState({ id, key, kept }: ManagedRecording): void {
  const stored = localStorage.getItem(key);
  if (stored === null) return;
  const record = parseRecord(id, stored);
  if (!record) throw new Error('Recording continuity identity changed during recovery');
  kept.pcmRecoveryDelivered = record.pcmRecoveryDelivered === true;
  kept.incompleteMediaRecovery = record.incompleteMediaRecovery === true;
}
