import type { TextKey } from '#i18n/keys.ts';
import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { OwnBroadcast } from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import {
  buildConferenceRecordingTarget,
  type ConferenceRecordingTarget,
} from '#models/conferences/target.ts';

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
  const target = buildConferenceRecordingTarget(conference, session);
  const open = broadcasts.find(({ broadcast }) => isResumable(broadcast, unfinished));
  if (open) {
    const { broadcast_id, started_at: broadcast_started_at } = open.broadcast;
    const broadcast_sequence = open.number;
    return { target: { ...target, broadcast_id, broadcast_started_at, broadcast_sequence } };
  }
  // If the service doesn't send `resumable`, the live broadcast may be missing in the list.
  const isReported = broadcasts.some(({ broadcast }) => broadcast.resumable !== undefined);
  if (!isReported && (session.live || unfinished)) return { target };

  if (resumeRequested && !newBroadcastRequested)
    return { refusal: 'conference.record.recoveryUnavailable' };
  const hasEarlier = session.has_minutes || broadcasts.length > 0;
  if (!newBroadcastRequested && !hasEarlier) return { target };
  return { target: { ...target, new_broadcast: true, broadcast_sequence: broadcasts.length + 1 } };
}
