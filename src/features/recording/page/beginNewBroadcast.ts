import { deleteConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import { clearConferenceRecordingPointer } from '../conference/recoveryPointer.ts';
import type { ConferenceRecordingTarget } from '../conference/target.ts';
import { useRecorderStore } from '../recorderStore.ts';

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
