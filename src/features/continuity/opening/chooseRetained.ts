import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import type { ManagedRecordingContinuity } from '../managedRecording.ts';
import { isAbandonedEmptyRecording, type RetainedRecordingChecks } from './abandonedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';
import { endOf, wasNeverAttached } from './recordingCheck.ts';
import { hasPersistedAudio } from '../device/captureFrame.ts';
import {
  archiveDeletedMoment,
  archiveForRecovery,
  noteResumeConnectionFailure,
} from '../afterPageLoss.ts';
import { refreshSnapshot } from '../snapshots.ts';

/** "unused": never reached the service and caught nothing, so that it can serve as a new one. */
type Fate = 'restorable' | 'unused' | 'none';

async function fateAfterFailedRead(
  recording: ManagedRecordingContinuity,
  failure: unknown,
  checks: RetainedRecordingChecks,
): Promise<Fate> {
  if (isNotFoundError(failure)) {
    const isUnused =
      wasNeverAttached(recording) &&
      !(await hasPersistedAudio(recording)) &&
      !(await checks.hasLocalMedia(recording.id));
    if (isUnused) return 'unused';
    archiveForRecovery(recording, true);
    return 'none';
  }
  if (isRetryableError(failure)) noteResumeConnectionFailure(recording);
  if (recording.resumeAbandoned) return 'none';
  throw failure;
}

/** Asks the service what became of a recording. Those that cannot go on are put aside for their audio. */
async function fateOf(
  recording: ManagedRecordingContinuity,
  checks: RetainedRecordingChecks,
): Promise<Fate> {
  try {
    await refreshSnapshot(recording);
  } catch (failure) {
    return fateAfterFailedRead(recording, failure, checks);
  }
  if (endOf(recording)) return 'none';
  if (await isAbandonedEmptyRecording(recording, checks)) {
    archiveForRecovery(recording);
    return 'none';
  }
  const { momentId } = recording.kept;
  if (momentId && !(await checks.hasAvailableMoment(momentId))) {
    archiveDeletedMoment(recording, momentId);
    return 'none';
  }
  if (!recording.kept.start) throw new PersonalRecordingContinuityError('metadata_unavailable');
  return 'restorable';
}

/**
 * The earlier recording that goes on, if there is one: the first that is still wanted once the service has told what it
 * knows of it.
 */
export async function chooseRetained(
  candidates: readonly ManagedRecordingContinuity[],
  sampleRate: number,
  isWanted: (recording: ManagedRecordingContinuity) => boolean,
  checks: RetainedRecordingChecks,
): Promise<{ recording: ManagedRecordingContinuity; isRestored: boolean } | undefined> {
  const unused: ManagedRecordingContinuity[] = [];
  for (const recording of candidates) {
    const fate = await fateOf(recording, checks);
    if (fate === 'restorable' && isWanted(recording)) return { recording, isRestored: true };
    if (fate === 'unused') unused.push(recording);
  }
  const reused = unused.find(({ segment }) => segment.sampleRate === sampleRate);
  for (const recording of unused) {
    if (recording !== reused) archiveForRecovery(recording, true);
  }
  return reused && { recording: reused, isRestored: false };
}
