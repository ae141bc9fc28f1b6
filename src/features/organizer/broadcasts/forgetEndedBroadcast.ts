import { retry } from '#base/retry.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import {
  clearConferenceRecordingPointer,
  readConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';

const secondLookMs = 2000;

/** Whether the broadcast has ended, or the user can no longer access it. A refused request is repeated once. */
export async function isBroadcastOver(wanted: BroadcastIds): Promise<boolean> {
  const broadcasts = await retry(
    () => readOrganizerBroadcasts(wanted),
    (failure, attempt) => (isShutOut(failure) && attempt === 0 ? secondLookMs : undefined),
  ).catch((failure: unknown) => {
    if (!isShutOut(failure)) throw failure;
    return [];
  });
  return !broadcasts.some(
    ({ broadcast }) => broadcast.broadcast_id === wanted.broadcast_id && !broadcast.ended_at,
  );
}

function broadcastToResume(userId: number): BroadcastIds | undefined {
  const pointer = readConferenceRecordingPointer();
  if (pointer?.owner_id !== userId || pointer.broadcast_id === undefined) return undefined;
  const { conference_id, session_id, broadcast_id } = pointer;
  return { conference_id, session_id, broadcast_id };
}

/** Stops offering to resume an interrupted broadcast on this device after another organizer has ended it. */
export async function forgetEndedBroadcast(userId: number): Promise<void> {
  const isSameSession = sessionGuard();
  const resumable = broadcastToResume(userId);
  if (!resumable || !(await isBroadcastOver(resumable)) || !isSameSession()) return;
  // During the request, this device may have started another broadcast.
  if (broadcastToResume(userId)?.broadcast_id === resumable.broadcast_id)
    clearConferenceRecordingPointer(userId, resumable);
}
