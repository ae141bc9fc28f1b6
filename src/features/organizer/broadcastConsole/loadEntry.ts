import { restoreRecordings } from '#features/continuity/opening/restoreRecordings.ts';
import { completeStoppedBroadcasts } from '#features/recorderState/conference/broadcastCompletion.ts';
import { hasConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import {
  type ConferenceRecordingTarget,
  type ConferenceSessionIds,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { type BroadcastWish, chooseBroadcastTarget } from './chooseBroadcastTarget.ts';
import { wasOnAirRecently } from './wasOnAirRecently.ts';

/**
 * Explains to the organizer why a session can't be broadcast. Unlike other errors, this one is expected and needs no
 * retry.
 */
export class BroadcastEntryError extends Error {
  override name = 'BroadcastEntryError';
}

function refuse(key: TextKey): never {
  throw new BroadcastEntryError(t(key));
}

export interface BroadcastEntryRequest extends BroadcastWish {
  slug: string;
  /** The id as it appears in the URL. */
  sessionId: string;
  userId?: number;
}

export interface BroadcastEntry {
  target: ConferenceRecordingTarget;
  organizerName: string;
  /** Set when this device was sending the broadcast until a moment ago. */
  goesOn?: boolean;
}

const limit = 100;

/** Returns the broadcast of this session that is being recorded now. Throws if anything else is being recorded. */
function runningTarget(session: ConferenceSessionIds): ConferenceRecordingTarget | undefined {
  const recorder = useRecorderStore.getState();
  const { conferenceTarget: target } = recorder;
  if (!isRecordingUnderWay(recorder)) return undefined;
  if (!target || !sameConferenceSession(target, session))
    return refuse('conference.record.otherRecording');
  return target.broadcast_id === undefined ? undefined : target;
}

async function findConference(slug: string): Promise<ConferenceRecord> {
  const conferences = await collectAllPages((page_token) =>
    organizerApi.listMyConferences({ limit, page_token }),
  );
  return conferences.find((each) => each.slug === slug) ?? refuse('conference.manage.notOrganizer');
}

/** Throws if the session can't be broadcast. */
async function findSession(
  { conference_id, status }: ConferenceRecord,
  session_id: number,
): Promise<ConferenceSessionRecord> {
  const sessions = await collectAllPages((page_token) =>
    programmeApi.listOrganizerConferenceSessions(conference_id, { limit, page_token }),
  );
  const session = sessions.find((each) => each.session_id === session_id);
  if (!session?.published || status !== 'published')
    return refuse('conference.record.publishFirst');
  if (session.status !== 'scheduled') return refuse('conference.record.targetUnavailable');
  return session;
}

/**
 * Returns the broadcast that the user can start or resume in a session. Throws a `BroadcastEntryError` if there is
 * none.
 */
export async function loadBroadcastEntry({
  slug,
  sessionId,
  userId,
  resumeRequested,
  newBroadcastRequested,
}: BroadcastEntryRequest): Promise<BroadcastEntry> {
  // If local storage has lost the data of an unfinished broadcast, restore the data, because they are read below.
  if (userId !== undefined) await restoreRecordings(userId).catch(() => {});
  const conference = await findConference(slug);
  const organizerName = conference.organizer_display_name ?? '';
  const ids = { conference_id: conference.conference_id, session_id: Number(sessionId) };
  const running = runningTarget(ids);
  if (running) return { target: running, organizerName };

  // End earlier broadcasts before the list of broadcasts is read. Otherwise, the console would offer to resume them.
  const hasEnded = userId !== undefined && (await completeStoppedBroadcasts(userId, ids));
  const choice = chooseBroadcastTarget({
    conference,
    session: await findSession(conference, ids.session_id),
    broadcasts: await readOrganizerBroadcasts(ids),
    resumeRequested: resumeRequested && !hasEnded,
    newBroadcastRequested,
    unfinished:
      userId !== undefined &&
      hasConferenceRecordingPointer(userId, ids.conference_id, ids.session_id),
  });
  if ('refusal' in choice) return refuse(choice.refusal);
  const { target } = choice;
  const goesOn = userId !== undefined && wasOnAirRecently(userId, target);
  return { target, organizerName, goesOn };
}
