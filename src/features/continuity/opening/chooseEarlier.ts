import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import {
  archiveDeletedMoment,
  archiveRecording,
  archiveUnknownRecording,
  noteResumeConnectionFailure,
} from '../afterPageLoss.ts';
import { endOf } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { isAbandonedEmptyRecording, type EarlierRecordingChecks } from './abandonedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';

/**
 * What a start finds out about an earlier recording. A recording that is `over` has ended, or is being stopped, for
 * example after several failed attempts to continue it.
 */
type Finding = 'continuable' | 'over' | 'unknownToService' | 'withoutSound' | 'momentDeleted';

/** An earlier recording, with the responses about it that were requested in advance. */
interface Candidate {
  managed: ManagedRecording;
  snapshot: Promise<unknown>;
  hasMoment?: Promise<boolean>;
}

/**
 * Requests what the service knows about an earlier recording. The user is already speaking, so the start sends these
 * requests at the same time as its others.
 */
export function askAhead(managed: ManagedRecording, checks: EarlierRecordingChecks): Candidate {
  const { momentId } = managed.kept;
  const snapshot = refreshSnapshot(managed);
  const hasMoment = momentId === undefined ? undefined : checks.hasAvailableMoment(momentId);
  for (const response of [snapshot, hasMoment]) response?.catch(() => {});
  return { managed, snapshot, hasMoment };
}

/** Finds out the state of an earlier recording. Throws if the service doesn't answer. */
async function examine(
  { managed, snapshot, hasMoment }: Candidate,
  checks: EarlierRecordingChecks,
): Promise<Finding> {
  try {
    await snapshot;
  } catch (failure) {
    if (isNotFoundError(failure)) return 'unknownToService';
    if (isRetryableError(failure)) noteResumeConnectionFailure(managed);
    if (managed.resumeAbandoned) return 'over';
    throw failure;
  }
  if (endOf(managed.kept)) return 'over';
  if (await isAbandonedEmptyRecording(managed, checks)) return 'withoutSound';
  const { momentId, start } = managed.kept;
  if (momentId && !(await (hasMoment ?? checks.hasAvailableMoment(momentId))))
    return 'momentDeleted';
  if (!start) throw new PersonalRecordingContinuityError('metadata_unavailable');
  return 'continuable';
}

/** Archives a recording that can never be continued, so that the next start needn't examine it again. */
function archiveIfLost(managed: ManagedRecording, finding: Finding): void {
  if (finding === 'unknownToService') archiveUnknownRecording(managed);
  if (finding === 'withoutSound') archiveRecording(managed);
  if (finding === 'momentDeleted') archiveDeletedMoment(managed, managed.kept.momentId!);
}

/**
 * Returns the first earlier recording that can be continued. `isWanted` is called with the newest state from the
 * service.
 */
export async function chooseEarlier(
  candidates: readonly Candidate[],
  isWanted: (managed: ManagedRecording) => boolean | Promise<boolean>,
  checks: EarlierRecordingChecks,
): Promise<ManagedRecording | undefined> {
  for (const candidate of candidates) {
    const { managed } = candidate;
    const finding = await examine(candidate, checks);
    archiveIfLost(managed, finding);
    if (finding === 'continuable' && (await isWanted(managed))) return managed;
  }
  return undefined;
}
