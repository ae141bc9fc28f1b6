import { deleteConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/**
 * Prepares a new broadcast of a session. Deletes the stored state of the earlier broadcast, so that the earlier one
 * isn't continued.
 */
export async function beginNewBroadcast(
  { new_broadcast: _begun, ...target }: ConferenceRecordingTarget,
  userId?: number,
): Promise<void> {
  if (userId !== undefined) {
    clearConferenceRecordingPointer(userId, target);
    await deleteConferenceRealtimeCheckpoint(userId, target);
  }
  useRecorderStore.getState().setConferenceTarget(target);
}
