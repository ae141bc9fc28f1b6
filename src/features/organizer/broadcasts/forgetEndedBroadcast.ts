import { retry } from '#base/retry.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import {
  clearConferenceRecordingPointer,
  readConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';

const secondLookMs = 2000;

/** Whether somebody has ended the broadcast, deleted it, or shut its sender out. One refusal may be a mistake. */
export async function isBroadcastOver(asked: BroadcastIds): Promise<boolean> {
  const broadcasts = await retry(
    () => readOrganizerBroadcasts(asked),
    (failure, attempt) => (isShutOut(failure) && attempt === 0 ? secondLookMs : undefined),
  ).catch((failure: unknown) => {
    if (!isShutOut(failure)) throw failure;
    return [];
  });
  return !broadcasts.some(
    ({ broadcast }) => broadcast.broadcast_id === asked.broadcast_id && !broadcast.ended_at,
  );
}

function broadcastToResume(userId: number): BroadcastIds | undefined {
  const pointer = readConferenceRecordingPointer();
  if (pointer?.owner_id !== userId || pointer.broadcast_id === undefined) return undefined;
  const { conference_id, session_id, broadcast_id } = pointer;
  return { conference_id, session_id, broadcast_id };
}

/** This device offers to go on with a broadcast that it has left, but not once a colleague has ended that. */
export async function forgetEndedBroadcast(userId: number): Promise<void> {
  const isSameSession = sessionGuard();
  const left = broadcastToResume(userId);
  if (!left || !(await isBroadcastOver(left)) || !isSameSession()) return;
  // Another one may have begun meanwhile.
  if (broadcastToResume(userId)?.broadcast_id === left.broadcast_id)
    clearConferenceRecordingPointer(userId, left);
}
