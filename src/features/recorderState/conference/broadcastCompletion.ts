import { abortable } from '#base/abortable.ts';
import { createListeners } from '#base/listeners.ts';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceSessionIds } from '#models/conferences/target.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import {
  type BroadcastIds,
  hasEndedBroadcast,
  markBroadcastEnded,
  readStoppedBroadcasts,
  removeStopMarker,
  stopMarkerKey,
} from './broadcastMarkers.ts';
import { clearConferenceRecordingPointer } from './recoveryPointer.ts';

const retryIntervalMs = 10_000;

const completions = createListeners<[key: string]>();

/**
 * Calls `callback` when the service has completed this broadcast of the user. Returns a function that removes the
 * listener.
 */
export function onBroadcastCompleted(
  userId: number,
  broadcast: BroadcastIds,
  callback: () => void,
): () => void {
  const awaited = stopMarkerKey(userId, broadcast);
  return completions.add((key) => {
    if (key === awaited) callback();
  });
}

const ownerChanged = () => new DOMException('Broadcast owner changed', 'AbortError');

/** Tells the service that a broadcast is over. The request is aborted when the user signs out. */
async function requestCompletion(broadcast: BroadcastIds): Promise<void> {
  const { conference_id: conferenceId, session_id: sessionId, broadcast_id: id } = broadcast;
  const untilSignOut = (stop: (reason: Error) => void) =>
    onSessionReset(() => stop(ownerChanged()));
  const request = (signal: AbortSignal) =>
    organizerBroadcastApi.completeConferenceBroadcast(conferenceId, sessionId, id, signal);
  try {
    await abortable(undefined, untilSignOut, request);
  } catch (failure) {
    // If the service no longer knows the broadcast, it is over.
    if (!isNotFoundError(failure)) throw failure;
  }
}

/** Reports the end of a broadcast to the service, and then deletes what this device had stored to continue it. */
export const completeBroadcast = sessionFlight(
  async (userId: number, broadcast: BroadcastIds): Promise<void> => {
    if (getSignedInUserId() !== String(userId)) throw ownerChanged();
    const isOurs = sessionGuard();
    await requestCompletion(broadcast);
    if (!isOurs()) return;
    clearConferenceRecordingPointer(userId, broadcast);
    markBroadcastEnded(userId, broadcast);
    removeStopMarker(userId, broadcast);
    completions.tell(stopMarkerKey(userId, broadcast));
  },
  stopMarkerKey,
);

/**
 * Completes all broadcasts that were stopped on this device. Returns whether there were any. With `session`, only that
 * session's broadcasts count, and also one that has already ended.
 */
export async function completeStoppedBroadcasts(
  userId: number,
  session?: ConferenceSessionIds,
): Promise<boolean> {
  const broadcasts = readStoppedBroadcasts(userId, session);
  const outcomes = await Promise.allSettled(
    broadcasts.map((broadcast) => completeBroadcast(userId, broadcast)),
  );
  const failed = outcomes.find(({ status }) => status === 'rejected');
  if (failed) throw (failed as PromiseRejectedResult).reason;
  return broadcasts.length > 0 || (session !== undefined && hasEndedBroadcast(userId, session));
}

/** Repeats the report that a broadcast has ended until the service confirms it. Returns a function that stops this. */
export function startBroadcastCompletionRetry(userId: number): () => void {
  const isOurs = sessionGuard();
  return pollWhileOnline(async () => {
    if (isOurs()) await completeStoppedBroadcasts(userId);
  }, retryIntervalMs);
}
