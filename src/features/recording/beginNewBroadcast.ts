import { deleteConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** A new broadcast of a session goes on from nothing that an earlier one has left. */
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
