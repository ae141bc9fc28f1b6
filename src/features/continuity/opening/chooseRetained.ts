import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { isAbandonedEmptyRecording, type RetainedRecordingChecks } from './abandonedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';
import {
  archiveDeletedMoment,
  archiveForRecovery,
  archiveUnknownRecording,
  noteResumeConnectionFailure,
} from '../afterPageLoss.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { endOf } from '../lostRecording.ts';

/**
 * What a start finds out about an earlier recording. A recording that is `over` has ended, or is being stopped, for
 * example after several failed attempts to continue it.
 */
type Finding = 'continuable' | 'over' | 'unknownToService' | 'withoutSound' | 'momentDeleted';

/** Asks the service about an earlier recording. Throws if it doesn't answer. */
async function examine(
  managed: ManagedRecording,
  checks: RetainedRecordingChecks,
): Promise<Finding> {
  try {
    await refreshSnapshot(managed);
  } catch (failure) {
    if (isNotFoundError(failure)) return 'unknownToService';
    if (isRetryableError(failure)) noteResumeConnectionFailure(managed);
    if (managed.resumeAbandoned) return 'over';
    throw failure;
  }
  if (endOf(managed.kept)) return 'over';
  if (await isAbandonedEmptyRecording(managed, checks)) return 'withoutSound';
  const { momentId, start } = managed.kept;
  if (momentId && !(await checks.hasAvailableMoment(momentId))) return 'momentDeleted';
  if (!start) throw new PersonalRecordingContinuityError('metadata_unavailable');
  return 'continuable';
}

/** Archives a recording that can never be continued, so that the next start needn't examine it again. */
function archiveIfLost(managed: ManagedRecording, finding: Finding): void {
  if (finding === 'unknownToService') archiveUnknownRecording(managed);
  if (finding === 'withoutSound') archiveForRecovery(managed);
  if (finding === 'momentDeleted') archiveDeletedMoment(managed, managed.kept.momentId!);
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
    const finding = await examine(managed, checks);
    archiveIfLost(managed, finding);
    if (finding === 'continuable' && (await isWanted(managed))) return managed;
  }
  return undefined;
}
