import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type Conference,
  ConferenceSchema,
  ConferenceVenueSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { create } from '#schema/runtime.ts';
import { asNew } from '../core/etags.ts';
import { AlreadyExists, HttpError } from '../core/httpError.ts';
import type { Store } from '../store.ts';

/** What stands in an address where the name of a conference would: its pages could not be reached. */
const taken = new Set(['guide', 'manage']);

/** Refuses a name that leads elsewhere, or that an address cannot hold. A number would be taken for an id. */
export function expectUsableSlug(slug: string): string {
  const isUsable = /^[a-z0-9]+(-[a-z0-9]+)*$/.test(slug) && !/^\d+$/.test(slug) && !taken.has(slug);
  if (isUsable) return slug;
  throw new HttpError(400, 'CONFERENCE_SLUG_INVALID', `A conference cannot be called “${slug}”`);
}

/** Makes a conference. Its name in the address is nobody else's. */
export function addConference(
  { collections, state }: Store,
  uid: number,
  about: MessageInitShape<typeof ConferenceSchema> & { slug: string },
): Conference {
  const slug = expectUsableSlug(about.slug);
  if (collections.conferences.all().some(({ item }) => item.slug === slug))
    throw new AlreadyExists('CONFERENCE_SLUG_TAKEN', 'Another conference has this name');
  const conferenceId = BigInt(state.nextId('conference'));
  const conference = create(ConferenceSchema, { ...asNew(), ...about, conferenceId });
  return collections.conferences.put(uid, conferenceId, conference);
}

export function addVenue(
  { collections, state }: Store,
  uid: number,
  about: MessageInitShape<typeof ConferenceVenueSchema>,
) {
  const venueId = BigInt(state.nextId('conference_venue'));
  const venue = create(ConferenceVenueSchema, { ...about, venueId, etag: '1' });
  return collections.venues.put(uid, venueId, venue);
}

export function addSession(
  { collections, state }: Store,
  uid: number,
  about: MessageInitShape<typeof ConferenceSessionSchema>,
) {
  const sessionId = BigInt(state.nextId('conference_session'));
  const session = create(ConferenceSessionSchema, { ...about, sessionId, etag: '1' });
  return collections.sessions.put(uid, sessionId, session);
}
