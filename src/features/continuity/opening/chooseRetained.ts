import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import type { ManagedRecordingContinuity } from '../managedRecording.ts';
import { isAbandonedEmptyRecording, type RetainedRecordingChecks } from './abandonedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';
import { endOf } from './recordingCheck.ts';
import {
  archiveDeletedMoment,
  archiveForRecovery,
  noteResumeConnectionFailure,
} from '../afterPageLoss.ts';
import { refreshSnapshot } from '../snapshots.ts';

/** Asks the service. Tells whether it knows the recording, unless that may be had later. */
async function isKnownToService(recording: ManagedRecordingContinuity): Promise<boolean> {
  try {
    await refreshSnapshot(recording);
    return true;
  } catch (failure) {
    if (isNotFoundError(failure)) {
      archiveForRecovery(recording, true);
      return false;
    }
    if (isRetryableError(failure)) noteResumeConnectionFailure(recording);
    if (recording.resumeAbandoned) return false;
    throw failure;
  }
}

/** Whether a recording can go on. Those that cannot are put aside for their audio. */
async function canGoOn(
  recording: ManagedRecordingContinuity,
  checks: RetainedRecordingChecks,
): Promise<boolean> {
  if (!(await isKnownToService(recording)) || endOf(recording)) return false;
  if (await isAbandonedEmptyRecording(recording, checks)) {
    archiveForRecovery(recording);
    return false;
  }
  const { momentId } = recording.kept;
  if (momentId && !(await checks.hasAvailableMoment(momentId))) {
    archiveDeletedMoment(recording, momentId);
    return false;
  }
  if (!recording.kept.start) throw new PersonalRecordingContinuityError('metadata_unavailable');
  return true;
}

/**
 * The earlier recording that goes on, if there is one: the first that is still wanted once the service has told what it
 * knows of it.
 */
export async function chooseRetained(
  candidates: readonly ManagedRecordingContinuity[],
  isWanted: (recording: ManagedRecordingContinuity) => boolean | Promise<boolean>,
  checks: RetainedRecordingChecks,
): Promise<ManagedRecordingContinuity | undefined> {
  for (const recording of candidates) {
    if ((await canGoOn(recording, checks)) && (await isWanted(recording))) return recording;
  }
  return undefined;
}
