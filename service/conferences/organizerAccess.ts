import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { broadcastNotFound, chosenBroadcast } from './broadcasts.ts';
import { isForGuests } from './isForGuests.ts';
import { conferenceNotFound, type publishedSession } from './conferenceViews.ts';

/** The ids of the users who organize a conference together with its owner, by conference. */
export const helpersOf = ({ state }: Pick<Store, 'state'>) =>
  state.table<number[]>('conference_helpers');

/** Returns the conferences that a user organizes, alone or with others, and the id of each owner. */
export const organizedBy = (store: Store, user: number) =>
  store.collections.conferences
    .all()
    .filter(
      ({ uid, item }) => uid === user || helpersOf(store).get(item.conferenceId)?.includes(user),
    )
    .map(({ uid, item }) => ({ owner: uid, conference: item }));

/**
 * Returns the conference whose id is in the URL. Users who don't organize it get the same error as for an unknown id.
 */
export function organizedConference(store: Store, { uid, params }: ApiRequest) {
  const found = organizedBy(store, uid).find(
    ({ conference }) => String(conference.conferenceId) === params.conference,
  );
  if (found) return found;
  throw conferenceNotFound('');
}

/**
 * Returns the session whose id is in the URL, with its conference. Throws if the user doesn't organize the conference.
 */
export function organizedSession(store: Store, call: ApiRequest) {
  const { owner, conference } = organizedConference(store, call);
  const session = store.collections.sessions.find(owner, call.params.session!);
  if (session?.conferenceId !== conference.conferenceId) throw conferenceNotFound('session_');
  return { owner, conference, session };
}

/**
 * Returns the requested broadcast of a published session. Throws if guests may not see the broadcast and the caller is
 * not an organizer.
 */
export function shownBroadcast(
  store: Store,
  caller: number,
  { uid, session }: Pick<ReturnType<typeof publishedSession>, 'uid' | 'session'>,
  wantedId?: bigint | string,
) {
  const broadcast = chosenBroadcast(store, uid, session.sessionId, wantedId);
  const isOrganizer = () =>
    organizedBy(store, caller).some(
      ({ conference }) => conference.conferenceId === session.conferenceId,
    );
  if (!broadcast || isForGuests(store, session, broadcast) || isOrganizer()) return broadcast;
  throw broadcastNotFound();
}
