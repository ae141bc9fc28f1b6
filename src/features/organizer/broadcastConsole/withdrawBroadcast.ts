import { completeRetainedBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import {
  type BroadcastIds,
  markBroadcastStopped,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';

/** Takes back a broadcast that never reached its audience, which would wait for nothing. */
export async function withdrawBroadcast(userId: number, broadcast: BroadcastIds): Promise<void> {
  // Should the service not hear of it now, it is told again, also by the next page.
  markBroadcastStopped(userId, broadcast);
  const { conference_id, session_id, broadcast_id } = broadcast;
  try {
    await completeRetainedBroadcast(userId, broadcast);
    await organizerBroadcastApi.detachSessionMoment(conference_id, session_id, broadcast_id);
  } catch {
    // An empty one in the list of its organizers is all that is left.
  }
}
