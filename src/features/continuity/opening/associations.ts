import { backedUpRecord } from '#base/backups.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedKeys } from '#base/stored.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { ConferenceRecordingContinuityError } from './failures.ts';

type TargetIds = Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id' | 'broadcast_id'>;

/** Which recording of this device belongs to a conference session. */
interface ConferenceRecordingAssociation {
  ownerId: number;
  recordingId: string;
  target: TargetIds;
}

interface RecordedBroadcast {
  recordingId: string;
  broadcast: BroadcastIds;
}

/** It ends with a colon: user 1 must not find what belongs to user 12. */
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

/** One that cannot be read is left out, and has an empty place. */
const associationsOf = (ownerId: number): (ConferenceRecordingAssociation | undefined)[] =>
  storedKeys(associationPrefix(ownerId)).map((key) => {
    const association = stored(key).read();
    return association?.ownerId === ownerId ? association : undefined;
  });

/** Its session may have moved to another hall meanwhile. */
export const isSameTarget = (one: TargetIds, other: TargetIds): boolean =>
  sameConferenceSession(one, other) && one.broadcast_id === other.broadcast_id;

/** The recording of a session that this device has begun; nothing when what it kept is damaged. */
export function associatedRecordingId(ownerId: number, target: TargetIds): string | undefined {
  const association = stored(conferenceContinuityKey(ownerId, target)).read();
  const isOwn = association?.ownerId === ownerId && isSameTarget(association.target, target);
  return isOwn ? association.recordingId : undefined;
}

/** Without it the recording could never be continued, so it fails when this device is full. */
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

/** The broadcast is over for this device, and what it still records belongs to its user alone. */
export const forgetAssociation = (ownerId: number, target: TargetIds): void =>
  stored(conferenceContinuityKey(ownerId, target)).remove();

/** The broadcasts that this device has recorded, at least in part. */
export const recordedBroadcasts = (ownerId: number): RecordedBroadcast[] =>
  associationsOf(ownerId).flatMap((association) => {
    const { broadcast_id } = association?.target ?? {};
    if (!association || broadcast_id === undefined) return [];
    const { recordingId, target } = association;
    return [{ recordingId, broadcast: { ...target, broadcast_id } }];
  });

/** Which recordings belong to conferences. Fails when one of them cannot be told. */
export function conferenceContinuityRecordingIds(ownerId: number): Set<string> {
  const ids = associationsOf(ownerId).map((association) => {
    if (!association) throw new ConferenceRecordingContinuityError('metadata_unavailable');
    return association.recordingId;
  });
  return new Set(ids);
}

/**
 * Gives an ended recording to the broadcast that it belongs to, if there is one. Tells whether that is settled: it waits
 * for the moment.
 */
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
    // An organizer has deleted the broadcast, and the recording stays with who made it.
    if (!isNotFoundError(failure)) throw failure;
  }
  return true;
}
