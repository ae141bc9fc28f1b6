import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { broadcastNotFound, chosenBroadcast } from './broadcasts.ts';
import { conferenceNotFound, type publishedSession } from './conferenceViews.ts';
import { isForGuests } from './isForGuests.ts';

/** Returns the conference whose id is in the URL. Users who don't organize it get the same error as for an unknown id. */
export function organizedConference({ collections }: Store, { uid, params }: ApiRequest) {
  const conference = collections.conferences.find(uid, params.conference!);
  if (conference) return conference;
  throw conferenceNotFound('');
}

/** Returns the session whose id is in the URL. Throws if the user doesn't organize its conference. */
export function organizedSession(store: Store, call: ApiRequest) {
  const { conferenceId } = organizedConference(store, call);
  const session = store.collections.sessions.find(call.uid, call.params.session!);
  if (session?.conferenceId === conferenceId) return session;
  throw conferenceNotFound('session_');
}

/**
 * Returns the requested broadcast of a published session. Throws if guests may not see the broadcast and the caller is
 * not the organizer.
 */
export function shownBroadcast(
  store: Store,
  caller: number,
  { uid, session }: Pick<ReturnType<typeof publishedSession>, 'uid' | 'session'>,
  wantedId?: bigint | string,
) {
  const broadcast = chosenBroadcast(store, uid, session.sessionId, wantedId);
  if (!broadcast || caller === uid || isForGuests(store, session, broadcast)) return broadcast;
  throw broadcastNotFound();
}
