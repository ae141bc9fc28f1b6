import { completeBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import {
  type BroadcastIds,
  markBroadcastStopped,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';

/** Ends and removes a broadcast that never reached its audience. Otherwise the audience would wait for it in vain. */
export async function withdrawBroadcast(userId: number, broadcast: BroadcastIds): Promise<void> {
  // Because of this marker, the request below is repeated later if it fails.
  markBroadcastStopped(userId, broadcast);
  const { conference_id, session_id, broadcast_id } = broadcast;
  try {
    await completeBroadcast(userId, broadcast);
    await organizerBroadcastApi.detachSessionMoment(conference_id, session_id, broadcast_id);
  } catch {
    // At worst, an empty broadcast remains in the organizers' list.
  }
}
