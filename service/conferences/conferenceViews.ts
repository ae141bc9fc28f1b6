import type { MessageInitShape } from '@bufbuild/protobuf';
import { ListConferenceSessionBroadcastsRequestSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type Conference,
  ConferenceStatus,
  type ConferenceVenue,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  type ConferenceSession,
  type ConferenceSessionListSchema,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { read } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { broadcastsOf } from './broadcasts.ts';
import { isForGuests } from './isForGuests.ts';
import { isSampleTalkDue } from './sampleBroadcast.ts';

/** Returns the paging parameters of a request. They are the same for all lists of conferences. */
export const wantedPage = (call: ApiRequest) =>
  read(ListConferenceSessionBroadcastsRequestSchema, call).page;

/** Who looks at a conference. The audience sees only what is published. */
export type Viewer = 'audience' | 'organizer';

export const conferenceNotFound = (what: string) =>
  new HttpError(
    404,
    `CONFERENCE_${what.toUpperCase()}NOT_FOUND`,
    'There is no such conference page',
  );

/**
 * Adds to a session whether it is live, whether a summary of it is available (`hasMinutes`), and how many broadcasts it
 * has.
 */
export function presentSession(
  store: Store,
  uid: number,
  session: ConferenceSession,
  viewer: Viewer = 'audience',
): ConferenceSession {
  const broadcasts = broadcastsOf(store, uid, session.sessionId);
  const shown = broadcasts.filter((broadcast) => isForGuests(store, session, broadcast));
  // A sample talk begins when somebody opens its session, so the session is shown as live even before the talk has
  // begun.
  const isLive =
    shown.some(({ live }) => live) || (shown.length === 0 && isSampleTalkDue(store, uid, session));
  return {
    ...session,
    live: isLive,
    hasMinutes: !isLive && shown.some(({ hasMinutes }) => hasMinutes),
    broadcastCount: (viewer === 'organizer' ? broadcasts : shown).length,
  };
}

/** Returns the sessions of a conference, sorted by their start. */
export const sessionsOf = (
  store: Store,
  uid: number,
  { conferenceId }: Conference,
  viewer: Viewer = 'audience',
) =>
  store.collections.sessions
    .of(uid)
    .filter((session) => session.conferenceId === conferenceId)
    .filter(({ published }) => published || viewer === 'organizer')
    .map((session) => presentSession(store, uid, session, viewer))
    .toSorted((one, other) => Number(one.startsAt!.seconds - other.startsAt!.seconds));

export const presentConference = (
  store: Store,
  uid: number,
  conference: Conference,
  viewer: Viewer = 'audience',
): Conference => ({
  ...conference,
  sessionCount: sessionsOf(store, uid, conference, viewer).length,
});

const venuesOf = (
  { collections }: Store,
  uid: number,
  { conferenceId }: Conference,
  viewer: Viewer,
  sessions: ConferenceSession[],
): ConferenceVenue[] =>
  collections.venues
    .of(uid)
    .filter((venue) => venue.conferenceId === conferenceId)
    .filter(({ published }) => published || viewer === 'organizer')
    .map((venue) => ({
      ...venue,
      sessionCount: sessions.filter(({ venueId }) => venueId === venue.venueId).length,
    }))
    .toSorted((one, other) => one.sortOrder - other.sortOrder);

export function sessionPage(
  sessions: ConferenceSession[],
  pageRequest?: Parameters<typeof cursorPage>[1],
): MessageInitShape<typeof ConferenceSessionListSchema> {
  const { page, pageInfo } = cursorPage(sessions, pageRequest);
  return { sessions: page, pageInfo };
}

/** Returns a conference with the first page of its sessions and all of its venues. */
export function conferencePage(
  store: Store,
  uid: number,
  found: Conference,
  viewer: Viewer = 'audience',
) {
  const sessions = sessionsOf(store, uid, found, viewer);
  return {
    conference: { ...found, sessionCount: sessions.length },
    sessions: sessionPage(sessions),
    venues: venuesOf(store, uid, found, viewer, sessions),
  };
}

/** Returns the published conference whose slug is in the URL, and the id of its organizer. Throws if there is none. */
export function publishedConference({ collections }: Store, { params }: ApiRequest) {
  const found = collections.conferences
    .all()
    .find(({ item }) => item.slug === params.slug && item.status === ConferenceStatus.PUBLISHED);
  if (!found) throw conferenceNotFound('');
  return { uid: found.uid, conference: found.item };
}

/**
 * Returns the published session whose id is in the URL, with its conference and the id of the organizer. Throws if
 * there is none.
 */
export function publishedSession(store: Store, call: ApiRequest) {
  const { uid, conference } = publishedConference(store, call);
  const session = store.collections.sessions.find(uid, call.params.session!);
  const isShown = session?.published && session.conferenceId === conference.conferenceId;
  if (!isShown) throw conferenceNotFound('session_');
  return { uid, conference, session: presentSession(store, uid, session) };
}

/**
 * Returns the published venue whose id is in the URL, with its conference and the id of the organizer. Throws if there
 * is none.
 */
export function publishedVenue(store: Store, call: ApiRequest) {
  const { uid, conference } = publishedConference(store, call);
  const venue = store.collections.venues.find(uid, call.params.venue!);
  const isShown = venue?.published && venue.conferenceId === conference.conferenceId;
  if (!isShown) throw conferenceNotFound('venue_');
  return { uid, conference, venue };
}
