import { backedUpRecord } from '#base/backups.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedKeys } from '#base/stored.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { ConferenceRecordingContinuityError } from './failures.ts';

type TargetIds = Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id' | 'broadcast_id'>;

/** The recording that this device makes of a conference session. */
interface ConferenceRecordingAssociation {
  ownerId: number;
  recordingId: string;
  target: TargetIds;
}

interface RecordedBroadcast {
  recordingId: string;
  broadcast: BroadcastIds;
}

/** Ends with a colon, so that the prefix of user 1 doesn't match the keys of user 12. */
export const associationPrefix = (ownerId: number): string =>
  `vorlane:conference-recording-continuity:${ownerId}:`;

const conferenceContinuityKey = (ownerId: number, target: TargetIds): string =>
  associationPrefix(ownerId) +
  [target.conference_id, target.session_id, target.broadcast_id ?? 'pending'].join(':');

const stored = (key: string) =>
  backedUpRecord(key, (value) => {
    const isWhole = isRecord(value) && value.recordingId && isRecord(value.target);
    return isWhole ? (value as unknown as ConferenceRecordingAssociation) : undefined;
  });

/** Returns the associations of a user, with undefined in place of damaged ones. */
const associationsOf = (ownerId: number): (ConferenceRecordingAssociation | undefined)[] =>
  storedKeys(associationPrefix(ownerId)).map((key) => {
    const association = stored(key).read();
    return association?.ownerId === ownerId ? association : undefined;
  });

/**
 * Whether both targets mean the same broadcast. Their venues may differ, because a session can move to another venue.
 */
export const isSameTarget = (one: TargetIds, other: TargetIds): boolean =>
  sameConferenceSession(one, other) && one.broadcast_id === other.broadcast_id;

/**
 * Returns the recording that this device has begun for a session. Undefined if there is none, or if the association is
 * damaged.
 */
export function associatedRecordingId(ownerId: number, target: TargetIds): string | undefined {
  const association = stored(conferenceContinuityKey(ownerId, target)).read();
  const isOwn = association?.ownerId === ownerId && isSameTarget(association.target, target);
  return isOwn ? association.recordingId : undefined;
}

/**
 * Stores which recording belongs to a session. Throws if the device is full, because the recording could not be
 * continued without this.
 */
export function associateRecording(
  ownerId: number,
  { conference_id, session_id, broadcast_id }: ConferenceRecordingTarget,
  recordingId: string,
): void {
  const target = { conference_id, session_id, broadcast_id };
  stored(conferenceContinuityKey(ownerId, target)).write({ ownerId, recordingId, target });
  if (associatedRecordingId(ownerId, target) !== recordingId)
    throw new ConferenceRecordingContinuityError('metadata_unavailable');
}

/** Returns the broadcasts that this device has recorded, at least in part. */
export const recordedBroadcasts = (ownerId: number): RecordedBroadcast[] =>
  associationsOf(ownerId).flatMap((association) => {
    const { broadcast_id } = association?.target ?? {};
    if (!association || broadcast_id === undefined) return [];
    const { recordingId, target } = association;
    return [{ recordingId, broadcast: { ...target, broadcast_id } }];
  });

/**
 * Returns the ids of all recordings that belong to conferences. Throws if an association is damaged, because its
 * recording is unknown.
 */
export function conferenceContinuityRecordingIds(ownerId: number): Set<string> {
  const ids = associationsOf(ownerId).map((association) => {
    if (!association) throw new ConferenceRecordingContinuityError('metadata_unavailable');
    return association.recordingId;
  });
  return new Set(ids);
}

/** Adds the moment of a recording to its broadcast. Returns false if the moment isn't known yet. */
export async function attachConferenceContinuityMoment(
  ownerId: number,
  recordingId: string,
  momentId?: number,
): Promise<boolean> {
  const broadcast = associationsOf(ownerId).find(
    (each) => each?.recordingId === recordingId && each.target.broadcast_id !== undefined,
  )?.target;
  if (!broadcast) return true;
  if (momentId === undefined) return false;
  const { conference_id, session_id, broadcast_id } = broadcast;
  try {
    await organizerBroadcastApi.attachSessionMoment(
      conference_id,
      session_id,
      momentId,
      broadcast_id,
    );
  } catch (failure) {
    // If an organizer has deleted the broadcast, the moment belongs only to the user who has recorded it.
    if (!isNotFoundError(failure)) throw failure;
  }
  return true;
}
