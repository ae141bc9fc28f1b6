import { isRecord } from '#base/isRecord.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { userRecord } from '#transport/session/userStorage.ts';

const shown = () =>
  userRecord('shownBroadcast', (stored) =>
    isRecord(stored) ? (stored as { momentId: number; broadcastId: number }) : undefined,
  );

/** Returns the id of the broadcast in which the audience follows this recording, as far as this device knows it. */
export function knownBroadcast(momentId: number): number | undefined {
  const stored = shown().read();
  return stored?.momentId === momentId ? stored.broadcastId : undefined;
}

/**
 * Returns the id of the broadcast in which the audience follows this recording. The id is stored, because another
 * device may open a newer broadcast later.
 */
export async function findShownBroadcast(
  target: ConferenceRecordingTarget,
  momentId?: number,
): Promise<number | undefined> {
  if (target.broadcast_id !== undefined || momentId === undefined) return target.broadcast_id;
  const knownId = knownBroadcast(momentId);
  if (knownId !== undefined) return knownId;
  const [newest] = await readOrganizerBroadcasts(target);
  if (!newest?.broadcast.live) return undefined;
  const broadcastId = newest.broadcast.broadcast_id;
  shown().write({ momentId, broadcastId });
  return broadcastId;
}
