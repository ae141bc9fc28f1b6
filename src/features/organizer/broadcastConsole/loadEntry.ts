import { restoreRecordings } from '#features/continuity/opening/restoreRecordings.ts';
import { retryRetainedBroadcastCompletions } from '#features/recorderState/conference/broadcastCompletion.ts';
import { hasConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import {
  type ConferenceRecordingTarget,
  type ConferenceSessionIds,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import { type BroadcastWish, chooseBroadcastTarget } from './chooseBroadcastTarget.ts';
import { takeBackStarts } from './takeBackStarts.ts';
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

/**
 * Returns the broadcast that the user can start or resume in a session. Throws a `BroadcastEntryError` if there is
 * none.
 */
export async function loadBroadcastEntry({
  slug,
  sessionId,
  userId,
  ...wish
}: BroadcastEntryRequest): Promise<BroadcastEntry> {
  if (userId !== undefined) await restoreRecordings(userId).catch(() => {});
  const conferences = await collectAllPages((page_token) =>
    organizerApi.listMyConferences({ limit, page_token }),
  );
  const conference = conferences.find((each) => each.slug === slug);
  if (!conference) return refuse('conference.manage.notOrganizer');
  const { conference_id } = conference;
  const session_id = Number(sessionId);
  const ids = { conference_id, session_id };
  const organizerName = conference.organizer_display_name ?? '';
  const running = runningTarget(ids);
  if (running) return { target: running, organizerName };

  if (userId !== undefined) await takeBackStarts(userId, ids);
  // A broadcast that has just been ended on this device must not be resumed.
  const hasEnded = userId !== undefined && (await retryRetainedBroadcastCompletions(userId, ids));
  const sessions = await collectAllPages((page_token) =>
    programmeApi.listOrganizerConferenceSessions(conference_id, { limit, page_token }),
  );
  const session = sessions.find((each) => each.session_id === session_id);
  if (!session?.published || conference.status !== 'published')
    return refuse('conference.record.publishFirst');
  if (session.status !== 'scheduled') return refuse('conference.record.targetUnavailable');

  const choice = chooseBroadcastTarget({
    conference,
    session,
    broadcasts: await readOrganizerBroadcasts(ids),
    ...wish,
    resumeRequested: wish.resumeRequested && !hasEnded,
    unfinished:
      userId !== undefined && hasConferenceRecordingPointer(userId, conference_id, session_id),
  });
  if ('refusal' in choice) return refuse(choice.refusal);
  const { target } = choice;
  const goesOn = userId !== undefined && wasOnAirRecently(userId, target);
  return { target, organizerName, goesOn };
}
