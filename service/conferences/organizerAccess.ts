import type { Conference } from '#schema/vorlane/conference/v1/conference_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { broadcastNotFound, chosenBroadcast, isForGuests } from './broadcasts.ts';
import { conferenceNotFound, type publishedSession } from './conferenceViews.ts';

/** The ids of those who help the organizer, by conference. */
export const helpersOf = ({ state }: Pick<Store, 'state'>) =>
  state.table<number[]>('conference_helpers');

/** The conferences that the user organizes, or helps to organize, with whom they belong to. */
export const organizedBy = (store: Store, user: number) =>
  store.collections.conferences
    .all()
    .filter(
      ({ uid, item }) => uid === user || helpersOf(store).get(item.conferenceId)?.includes(user),
    )
    .map(({ uid, item }) => ({ owner: uid, conference: item }));

/** The conference that the address names. Whoever doesn't organize it learns nothing of it. */
export function organizedConference(store: Store, { uid, params }: ApiRequest) {
  const found = organizedBy(store, uid).find(
    ({ conference }) => String(conference.conferenceId) === params.conference,
  );
  if (found) return found;
  throw conferenceNotFound('');
}

/** Under this grant, an address is good as long as the user organizes the conference. */
export const organizerGrant = (uid: number, { conferenceId }: Pick<Conference, 'conferenceId'>) =>
  `organizer ${uid} ${conferenceId}`;

export function isOrganizerGranted(store: Store, about: string): boolean {
  const [uid, id] = about.split(' ');
  return organizedBy(store, Number(uid)).some(
    ({ conference }) => String(conference.conferenceId) === id,
  );
}

/** The session that the address names, of such a conference. */
export function organizedSession(store: Store, call: ApiRequest) {
  const { owner, conference } = organizedConference(store, call);
  const session = store.collections.sessions.find(owner, call.params.session!);
  if (session?.conferenceId !== conference.conferenceId) throw conferenceNotFound('session_');
  return { owner, conference, session };
}

/** The broadcast of a published session that the caller asks for. One that guests are not told of, only organizers open. */
export function shownBroadcast(
  store: Store,
  caller: number,
  { uid, session }: Pick<ReturnType<typeof publishedSession>, 'uid' | 'session'>,
  wanted?: bigint | string,
) {
  const broadcast = chosenBroadcast(store, uid, session.sessionId, wanted);
  const isOrganizer = () =>
    organizedBy(store, caller).some(
      ({ conference }) => conference.conferenceId === session.conferenceId,
    );
  if (!broadcast || isForGuests(store, session, broadcast) || isOrganizer()) return broadcast;
  throw broadcastNotFound();
}
