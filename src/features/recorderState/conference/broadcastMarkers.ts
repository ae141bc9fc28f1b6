import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedKeys, storedRecord, storedText } from '#base/stored.ts';
import type {
  ConferenceRecordingTarget,
  ConferenceSessionIds,
} from '#models/conferences/target.ts';
import { ownKey, userText } from '#transport/session/userStorage.ts';

/**
 * The ids of a broadcast, of its session and of its conference. On this device, a broadcast is "stopped" from its end
 * until the service has completed it. Then it has "ended".
 */
export type BroadcastIds = Required<
  Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id' | 'broadcast_id'>
>;

/** Returns the storage key of the marker for a stopped broadcast. */
export const stopMarkerKey = (
  userId: number,
  { conference_id, session_id, broadcast_id }: BroadcastIds,
): string =>
  ownKey('stoppedBroadcasts', userId, [conference_id, session_id, broadcast_id].join(':'));

const isBroadcast = (stored: unknown): stored is BroadcastIds =>
  isRecord(stored) && [stored.conference_id, stored.session_id, stored.broadcast_id].every(isId);

const stopMarker = (key: string) =>
  storedRecord(key, (stored) => (isBroadcast(stored) ? stored : undefined));

export function markBroadcastStopped(userId: number, broadcast: BroadcastIds): void {
  const { conference_id, session_id, broadcast_id } = broadcast;
  stopMarker(stopMarkerKey(userId, broadcast)).write({ conference_id, session_id, broadcast_id });
}

export const removeStopMarker = (userId: number, broadcast: BroadcastIds): void =>
  storedText(stopMarkerKey(userId, broadcast)).remove();

/** Returns the stopped broadcasts of a user, or of one session. Deletes damaged entries. */
export function readStoppedBroadcasts(
  userId: number,
  session?: ConferenceSessionIds,
): BroadcastIds[] {
  const within = session ? `${session.conference_id}:${session.session_id}` : '';
  return storedKeys(`${ownKey('stoppedBroadcasts', userId, within)}:`).flatMap((key) => {
    const broadcast = stopMarker(key).read();
    if (broadcast && stopMarkerKey(userId, broadcast) === key) return [broadcast];
    stopMarker(key).remove();
    return [];
  });
}

/** Stores the id of the last broadcast of a session that has ended for this user. */
const endedBroadcast = (userId: number, { conference_id, session_id }: ConferenceSessionIds) =>
  userText('endedBroadcasts', { userId, part: `${conference_id}:${session_id}` });

export const markBroadcastEnded = (userId: number, broadcast: BroadcastIds): void =>
  endedBroadcast(userId, broadcast).write(String(broadcast.broadcast_id));

export const isBroadcastEnded = (userId: number, broadcast: BroadcastIds): boolean =>
  endedBroadcast(userId, broadcast).read() === String(broadcast.broadcast_id);

export const hasEndedBroadcast = (userId: number, session: ConferenceSessionIds): boolean =>
  endedBroadcast(userId, session).read() !== undefined;
