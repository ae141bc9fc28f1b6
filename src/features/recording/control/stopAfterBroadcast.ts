import { abortableDelay } from '#base/abortable.ts';
import { completeBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import type { Take } from '../take/take.ts';
import { stopRecording } from './stop.ts';

const intervalMs = 10_000;

async function hasEnded({ broadcast_id, ...session }: BroadcastIds): Promise<boolean> {
  const broadcasts = await readOrganizerBroadcasts(session);
  const ours = broadcasts.find(({ broadcast }) => broadcast.broadcast_id === broadcast_id);
  return ours?.broadcast.ended_at !== undefined || ours?.broadcast.resumable === false;
}

/**
 * Stops the recording of a console when another device has ended its broadcast or has taken over. Checks this every 10
 * seconds until the recording ends.
 */
export async function stopAfterBroadcast(take: Take): Promise<void> {
  const { ownerId, conferenceTarget } = take.request;
  if (ownerId === undefined || conferenceTarget?.broadcast_id === undefined) return;
  const ours = { ...conferenceTarget, broadcast_id: conferenceTarget.broadcast_id };
  for (;;) {
    await abortableDelay(intervalMs, take.inputsSignal);
    try {
      if (!(await hasEnded(ours))) continue;
      // This also shows the end in the console.
      await completeBroadcast(ownerId, ours);
    } catch {
      // The next check repeats a failed request.
      continue;
    }
    // The user may have stopped this recording meanwhile, and started the next one.
    if (take.isRunning) stopRecording('console');
    return;
  }
}
