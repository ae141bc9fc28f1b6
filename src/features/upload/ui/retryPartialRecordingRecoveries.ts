/*
 * Looks for pieces of one recording that are still on this device and sends them in parts. The
 * work runs in rounds: each asks what is pending, compares it with the notices, and sends what has
 * newly shown up there. It stops when nothing unhandled is left, the recording has ended on the
 * service, or the time is up. The scheduled variant starts the same work 30 seconds after the next
 * recording ends.
 */
import { abortableDelay } from '#base/abortable.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { completeRecordingLocalRecoveryGuard } from '#features/recorder/localCommits.ts';
import { managedRecordingApi } from '#features/realtime/managed/api.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import {
  type RecordingUploadRecoveryItem,
  useRecordingUploadRecoveryNotices,
} from '../recovery/notices.ts';
import { isSentElsewhere } from '../recovery/records.ts';
import { pendingSegmentedRecordingRecoveries } from '../segmented/media.ts';
import { resumeRecordingMultipartFromBackup } from '../segmented/resume.ts';
import { activateSegmentedRecordingRecoveries } from '../segmented/scan.ts';
import { onRecordingEnd } from './onRecordingEnd.ts';

/** In milliseconds. */
const timeLimit = 90_000;
const pause = 2000;
const restAfterRecording = 30_000;

const hasEnded = async (recordingId: string): Promise<boolean> => {
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(recordingId);
  return snapshot?.state === RecordingState.STOPPED || snapshot?.state === RecordingState.CANCELLED;
};

/**
 * Leaves out recordings that are incomplete, already on their way, or need the user's consent.
 */
const canBeSent = (item: RecordingUploadRecoveryItem): boolean =>
  !item.partial && !item.uploading && !isSentElsewhere(item) && !item.requiresNewMomentConfirmation;

async function sendInParts(recoveryId: string): Promise<void> {
  const state = await resumeRecordingMultipartFromBackup(recoveryId);
  // In any other state the guard isn't completed here.
  if (state === 'COMPLETED') completeRecordingLocalRecoveryGuard(recoveryId);
}

/** Sends what this device still holds of a recording, as soon as it shows up among the copies. */
export const retryPartialRecordingRecoveries = singleFlight(
  async (ownerId: number, recordingId: string): Promise<void> => {
    // Checked only between rounds, so a transfer that has begun may run past it.
    const deadline = Date.now() + timeLimit;
    const handled = new Set<string>();
    await activateSegmentedRecordingRecoveries(ownerId);
    while (Date.now() < deadline) {
      const pending = await pendingSegmentedRecordingRecoveries(ownerId, recordingId);
      const left = pending.filter((localId) => !handled.has(localId));
      // If the state can't be fetched, the recording counts as not ended and the round goes on.
      if (left.length === 0 || (await hasEnded(recordingId).catch(() => false))) return;
      for (const item of useRecordingUploadRecoveryNotices.getState().items) {
        const { segmentedLocalId, recoveryId } = item;
        if (!segmentedLocalId || !left.includes(segmentedLocalId)) continue;
        if (handled.has(segmentedLocalId)) continue;
        // Marked before sending, so a copy that fails or can't be sent isn't tried again in this
        // run.
        handled.add(segmentedLocalId);
        if (canBeSent(item)) await sendInParts(recoveryId).catch(() => {});
      }
      await abortableDelay(pause);
    }
  },
  (ownerId, recordingId) => `${ownerId} ${recordingId}`,
);

/** Does the same a while after the recording that now begins has ended. Gives what cancels it. */
export function scheduleRecordingRecoveryRetry(ownerId: number, recordingId: string): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const forget = onRecordingEnd(() => {
    timer = setTimeout(
      () => void retryPartialRecordingRecoveries(ownerId, recordingId).catch(() => {}),
      restAfterRecording,
    );
  });
  // Before the recording ends, forget() prevents the timer from being set; afterwards,
  // clearTimeout stops it. With no timer yet, clearTimeout does nothing.
  return () => {
    forget();
    clearTimeout(timer);
  };
}
