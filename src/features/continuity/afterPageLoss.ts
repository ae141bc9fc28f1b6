import { parseRecord } from './device/storedRecording.ts';
import { maxResumeFailures } from './lostRecording.ts';
import type { ManagedRecording } from './managedRecording.ts';

/* Changes of recordings whose page was closed, reloaded or killed. */

/** Marks the recording so that it is never continued. The audio on this device is still uploaded. */
export const archiveRecording = (managed: ManagedRecording): void =>
  managed.keepIfChanged({ recoveryOnly: true });

/** Archives a recording that the service no longer knows. */
export const archiveUnknownRecording = (managed: ManagedRecording): void =>
  managed.keepIfChanged({ recoveryOnly: true, backendMissing: true });

/** Archives a recording whose moment the user has deleted. */
export function archiveDeletedMoment(managed: ManagedRecording, momentId: number): void {
  if (momentId !== managed.kept.momentId)
    throw new Error('Recording target changed during recovery');
  managed.keepIfChanged({ recoveryOnly: true, orphanedMomentId: momentId });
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

/**
 * Reads whether the audio of a recording has been uploaded. The upload writes this into local storage, but not into
 * `kept`.
 */
export function syncMediaRecoveryState({ id, key, kept }: ManagedRecording): void {
  const stored = localStorage.getItem(key);
  if (stored === null) return;
  const record = parseRecord(id, stored);
  if (!record) throw new Error('Recording continuity identity changed during recovery');
  kept.pcmRecoveryDelivered = record.pcmRecoveryDelivered === true;
  kept.incompleteMediaRecovery = record.incompleteMediaRecovery === true;
}
