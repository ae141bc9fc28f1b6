import { timestampMs } from '@bufbuild/protobuf/wkt';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { hasPersistedAudio } from '../device/captureFrame.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { hasAudioInService } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { PersonalRecordingContinuityError } from './failures.ts';

/** Checks of an earlier recording that need data from other features. */
export interface EarlierRecordingChecks {
  /** Whether this device still stores a file of the recording. */
  hasLocalMedia: (recordingId: string) => Promise<boolean>;
  hasAvailableMoment: (momentId: number) => Promise<boolean>;
  /** Whether only the user can read what is added to the recording. */
  isPrivate: (recording: KeptRecording) => Promise<boolean>;
}

/** Age at which a recording without sound counts as abandoned. A younger recording may still be starting. */
const emptyAfterMs = 15 * 60 * 1000;

/** Whether a recording was started long ago and never captured any sound, so that there is nothing to continue. */
export async function isAbandonedEmptyRecording(
  managed: ManagedRecording,
  { hasLocalMedia, hasAvailableMoment }: EarlierRecordingChecks,
): Promise<boolean> {
  const { snapshot, id } = managed;
  const { runId, momentId, startedAt } = managed.kept;
  const isWaiting =
    snapshot?.state === RecordingState.ACTIVE && !snapshot.captureReady && !snapshot.pendingControl;
  if (!isWaiting || runId) return false;
  if (hasAudioInService(snapshot)) return false;
  const changedAt = snapshot.updatedAt ? timestampMs(snapshot.updatedAt) : 0;
  if (Date.now() - Math.max(startedAt, changedAt) < emptyAfterMs) return false;
  try {
    // This device may have sound that the service has never received.
    if (await hasPersistedAudio(managed)) return false;
    if (await hasLocalMedia(id)) return false;
    return !momentId || !(await hasAvailableMoment(momentId));
  } catch (failure) {
    throw new PersonalRecordingContinuityError('recovery_failed', failure);
  }
}
