/*
 * Finds the conference sessions that an organizer can record now, and checks the one that the URL
 * requests, if any. It loads the user's conferences with their sessions, turns the recordable ones
 * into a sorted list of targets, and then judges the requested session by stricter, separate
 * rules. A refusal is thrown as an error whose translated message names the reason. The check of
 * the request also depends on the user's stored recording pointer, so that must be up to date
 * first.
 */
import { forgetEndedBroadcast } from '#features/organizer/broadcasts/forgetEndedBroadcast.ts';
import { hasConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import {
  conferenceStartConflict,
  isConferenceSessionRecoverable,
} from '#features/recorderState/conference/startConflict.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import {
  buildConferenceRecordingTarget,
  type ConferenceRecordingTarget,
  isSessionRecordableNow,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { collectAllPages } from '#transport/calls/pages.ts';

/** The conference session that the URL requests to record. */
export interface RequestedSession {
  slug: string;
  sessionId: number;
  isResume: boolean;
  isNewBroadcast: boolean;
}

interface OrganizedConference {
  conference: ConferenceRecord;
  sessions: ConferenceSessionRecord[];
}

/** Loads a conference with all its sessions, which the service returns in pages. */
async function loadConference(conferenceId: number): Promise<OrganizedConference> {
  const { conference, sessions, sessions_next_page_token } =
    await organizerApi.getOrganizerConference(conferenceId);
  // The first page comes with the conference itself. Without a token, it was the only one.
  if (!sessions_next_page_token) return { conference, sessions };
  // The default value applies when no token is passed for the first call, so collecting begins
  // after the page that is already loaded.
  const others = await collectAllPages((page_token = sessions_next_page_token) =>
    programmeApi.listOrganizerConferenceSessions(conferenceId, { limit: 100, page_token }),
  );
  return { conference, sessions: [...sessions, ...others] };
}

const isPublished = ({ conference }: OrganizedConference): boolean =>
  conference.status === 'published';

/**
 * The return type `never` lets callers write `return refuse(...)` in a function that returns a
 * target.
 */
function refuse(key: TextKey): never {
  throw new Error(t(key));
}

/**
 * The checks run in a fixed order, and the first that fails decides the message: organizer,
 * published, scheduled, then conflicts with an earlier broadcast or minutes.
 */
function targetOfRequest(
  request: RequestedSession,
  organized: OrganizedConference[],
  userId?: number,
): ConferenceRecordingTarget {
  const found = organized.find(({ conference }) => conference.slug === request.slug);
  if (!found) return refuse('conference.manage.notOrganizer');
  const { conference, sessions } = found;
  const session = sessions.find(({ session_id }) => session_id === request.sessionId);
  // An unknown session gets the same message as an unpublished session or conference.
  if (!session?.published || !isPublished(found)) return refuse('conference.record.publishFirst');
  if (session.status !== 'scheduled') return refuse('conference.record.targetUnavailable');

  // Without a user id, no pointer can be looked up, and only the session's live state can make it
  // recoverable.
  const hasPointer =
    userId !== undefined &&
    hasConferenceRecordingPointer(userId, conference.conference_id, session.session_id);
  const recoverable = isConferenceSessionRecoverable(session.live, hasPointer);
  const conflict = conferenceStartConflict({
    resumeRequested: request.isResume,
    newBroadcastRequested: request.isNewBroadcast,
    recoverable,
    live: session.live,
    hasMinutes: session.has_minutes,
  });
  if (conflict) return refuse(conflict);
  // A broadcast that can be recovered takes precedence: the target is then not marked as a new
  // broadcast, even if the URL asks for one.
  return buildConferenceRecordingTarget(
    conference,
    session,
    request.isNewBroadcast && !recoverable,
  );
}

interface ConferenceTargets {
  targets: ConferenceRecordingTarget[];
  /** The requested session, which `targets` contains, too. */
  requested?: ConferenceRecordingTarget;
}

/**
 * Returns the sessions that the user can record now. Throws an error with a message for the user if the requested
 * session can't be recorded.
 */
export async function loadConferenceTargets(
  request?: RequestedSession,
  userId?: number,
): Promise<ConferenceTargets> {
  // Ignore a failure. The user may then be offered to resume a broadcast that has ended.
  const forgetting =
    request && userId !== undefined && forgetEndedBroadcast(userId).catch(() => {});
  // The conferences load while the ended broadcast is being forgotten, so the two requests don't
  // add up.
  const conferences = await collectAllPages((page_token) =>
    organizerApi.listMyConferences({ limit: 100, page_token }),
  );
  // Also load the requested conference if it isn't published. Otherwise the user would be told
  // that they aren't its organizer, and not that it must be published first.
  const organized = await Promise.all(
    conferences
      .filter(({ status, slug }) => status === 'published' || slug === request?.slug)
      .map(({ conference_id }) => loadConference(conference_id)),
  );
  // Take out the unpublished conference again that may have been loaded for the request. The
  // sorting is by session id across all conferences.
  const targets = organized
    .filter(isPublished)
    .flatMap(({ conference, sessions }) =>
      sessions
        .filter((session) => isSessionRecordableNow(session))
        .map((session) => buildConferenceRecordingTarget(conference, session)),
    )
    .toSorted((one, other) => one.session_id - other.session_id);
  if (!request) return { targets };
  // This must finish before the next line, which reads the recording pointer.
  await forgetting;
  const requested = targetOfRequest(request, organized, userId);
  const isListed = targets.some((target) => sameConferenceSession(target, requested));
  // A requested session that isn't in the list goes first: with 2, 5, 9 listed and 4 requested,
  // the result is 4, 2, 5, 9. A listed one keeps its place, and its entry there was built without
  // the mark for a new broadcast.
  return { targets: isListed ? targets : [requested, ...targets], requested };
}
