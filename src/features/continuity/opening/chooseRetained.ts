import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { isAbandonedEmptyRecording, type RetainedRecordingChecks } from './abandonedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';
import {
  archiveDeletedMoment,
  archiveForRecovery,
  noteResumeConnectionFailure,
} from '../afterPageLoss.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { endOf } from '../lostRecording.ts';

/**
 * Reads the state of the recording, and returns whether the service knows the recording. If the state can't be read,
 * throws, or returns false for a recording that has been given up.
 */
async function isKnownToService(managed: ManagedRecording): Promise<boolean> {
  try {
    await refreshSnapshot(managed);
    return true;
  } catch (failure) {
    if (isNotFoundError(failure)) {
      archiveForRecovery(managed, true);
      return false;
    }
    if (isRetryableError(failure)) noteResumeConnectionFailure(managed);
    if (managed.resumeAbandoned) return false;
    throw failure;
  }
}

/** Whether the recording can be continued. A recording whose moment or sound is missing is archived. */
async function canContinue(
  managed: ManagedRecording,
  checks: RetainedRecordingChecks,
): Promise<boolean> {
  if (!(await isKnownToService(managed)) || endOf(managed.kept)) return false;
  if (await isAbandonedEmptyRecording(managed, checks)) {
    archiveForRecovery(managed);
    return false;
  }
  const { momentId } = managed.kept;
  if (momentId && !(await checks.hasAvailableMoment(momentId))) {
    archiveDeletedMoment(managed, momentId);
    return false;
  }
  if (!managed.kept.start) throw new PersonalRecordingContinuityError('metadata_unavailable');
  return true;
}

/**
 * Returns the first earlier recording that can be continued. `isWanted` is called with the newest state from the
 * service.
 */
export async function chooseRetained(
  candidates: readonly ManagedRecording[],
  isWanted: (managed: ManagedRecording) => boolean | Promise<boolean>,
  checks: RetainedRecordingChecks,
): Promise<ManagedRecording | undefined> {
  for (const managed of candidates) {
    if ((await canContinue(managed, checks)) && (await isWanted(managed))) return managed;
  }
  return undefined;
}
