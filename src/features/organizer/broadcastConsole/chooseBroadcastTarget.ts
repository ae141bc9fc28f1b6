import { conferenceStartConflict } from '#features/recorderState/conference/startConflict.ts';
import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import {
  buildConferenceRecordingTarget,
  type ConferenceRecordingTarget,
} from '#models/conferences/target.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { OwnBroadcast } from '#models/conferences/readOrganizerBroadcasts.ts';

/** What the link to the console asked for: to resume a broadcast, or to start a new one. */
export interface BroadcastWish {
  resumeRequested: boolean;
  newBroadcastRequested: boolean;
}

interface BroadcastChoice extends BroadcastWish {
  conference: Pick<ConferenceRecord, 'conference_id' | 'slug' | 'name'>;
  session: ConferenceSessionRecord;
  /** The newest broadcast comes first. */
  broadcasts: readonly OwnBroadcast[];
  /** Whether this device has an interrupted recording of the session. */
  unfinished: boolean;
}

/** Whether the broadcast can be resumed. If the service doesn't send `resumable`, the other data decides. */
function isResumable(
  { ended_at, resumable, current, live }: ConferenceBroadcastRecord,
  unfinished: boolean,
): boolean {
  if (ended_at) return false;
  return resumable ?? (current && (live || unfinished));
}

/**
 * Returns the broadcast for the console: an unfinished one, or else the next one. Returns a refusal if neither is
 * possible.
 */
export function chooseBroadcastTarget({
  conference,
  session,
  broadcasts,
  resumeRequested,
  newBroadcastRequested,
  unfinished,
}: BroadcastChoice): { target: ConferenceRecordingTarget } | { refusal: TextKey } {
  const resumable = broadcasts.find(({ broadcast }) => isResumable(broadcast, unfinished));
  const isReported = broadcasts.some(({ broadcast }) => broadcast.resumable !== undefined);
  const recoverable = resumable !== undefined || (!isReported && (session.live || unfinished));
  const hasEarlier = session.has_minutes || broadcasts.length > 0;
  const startsNew = !recoverable && (newBroadcastRequested || (!resumeRequested && hasEarlier));
  const refusal = conferenceStartConflict({
    resumeRequested,
    newBroadcastRequested: newBroadcastRequested || startsNew,
    recoverable,
    live: false,
    hasMinutes: session.has_minutes,
  });
  if (refusal) return { refusal };
  const target = buildConferenceRecordingTarget(conference, session, startsNew);
  if (startsNew) target.broadcast_sequence = broadcasts.length + 1;
  if (resumable) {
    target.broadcast_id = resumable.broadcast.broadcast_id;
    target.broadcast_started_at = resumable.broadcast.started_at;
    target.broadcast_sequence = resumable.number;
  }
  return { target };
}
