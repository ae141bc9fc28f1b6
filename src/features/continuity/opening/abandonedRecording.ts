import { timestampMs } from '@bufbuild/protobuf/wkt';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';
import { hasDurableAudio } from './recordingCheck.ts';
import { hasPersistedAudio } from '../device/captureFrame.ts';

/** What only others know of an earlier recording. */
export interface RetainedRecordingChecks {
  /** Whether this device still holds a file of the recording. */
  hasLocalMedia: (recordingId: string) => Promise<boolean>;
  hasAvailableMoment: (momentId: number) => Promise<boolean>;
  /** Whether nobody else reads what is added to the recording. */
  isPrivate: (recording: KeptRecording) => Promise<boolean>;
}

/** A start may still be on its way to the service. */
const emptyAfterMs = 15 * 60 * 1000;

/** Whether a recording began long ago and never caught a sound, so that nobody would want to continue it. */
export async function isAbandonedEmptyRecording(
  managed: ManagedRecording,
  { hasLocalMedia, hasAvailableMoment }: RetainedRecordingChecks,
): Promise<boolean> {
  const { snapshot, id } = managed;
  const { runId, momentId, startedAt } = managed.kept;
  const isWaiting =
    snapshot?.state === RecordingState.ACTIVE && !snapshot.captureReady && !snapshot.pendingControl;
  if (!isWaiting || runId) return false;
  if (hasDurableAudio(snapshot)) return false;
  const changedAt = snapshot.updatedAt ? timestampMs(snapshot.updatedAt) : 0;
  if (Date.now() - Math.max(startedAt, changedAt) < emptyAfterMs) return false;
  try {
    if (await hasPersistedAudio(managed)) return false;
    if (await hasLocalMedia(id)) return false;
    return !momentId || !(await hasAvailableMoment(momentId));
  } catch (failure) {
    throw new PersonalRecordingContinuityError('recovery_failed', failure);
  }
}
