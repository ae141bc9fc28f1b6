import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import {
  type Conference,
  ConferenceSchema,
  ConferenceVenueSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { asNew } from '../core/etags.ts';
import { AlreadyExists, HttpError } from '../core/httpError.ts';
import type { Store } from '../store.ts';

/** Slugs that the client uses for pages of its own. A conference with such a slug could not be opened. */
const taken = new Set(['guide', 'manage']);

/**
 * Returns the slug, or throws if an address can't contain it. A slug of digits only is refused, because it would be
 * read as an id.
 */
export function expectUsableSlug(slug: string): string {
  const isUsable = /^[a-z0-9]+(-[a-z0-9]+)*$/.test(slug) && !/^\d+$/.test(slug) && !taken.has(slug);
  if (isUsable) return slug;
  throw new HttpError(400, 'CONFERENCE_SLUG_INVALID', `A conference cannot be called “${slug}”`);
}

/** Creates a conference. Throws if another conference has the same slug. */
export function addConference(
  { collections, state }: Store,
  uid: number,
  fields: MessageInitShape<typeof ConferenceSchema> & { slug: string },
): Conference {
  const slug = expectUsableSlug(fields.slug);
  if (collections.conferences.all().some(({ item }) => item.slug === slug))
    throw new AlreadyExists('CONFERENCE_SLUG_TAKEN', 'Another conference has this name');
  const conferenceId = BigInt(state.nextId('conference'));
  const conference = create(ConferenceSchema, { ...asNew(), ...fields, conferenceId });
  return collections.conferences.put(uid, conferenceId, conference);
}

export function addVenue(
  { collections, state }: Store,
  uid: number,
  fields: MessageInitShape<typeof ConferenceVenueSchema>,
) {
  const venueId = BigInt(state.nextId('conference_venue'));
  const venue = create(ConferenceVenueSchema, { ...fields, venueId, etag: '1' });
  return collections.venues.put(uid, venueId, venue);
}

export function addSession(
  { collections, state }: Store,
  uid: number,
  fields: MessageInitShape<typeof ConferenceSessionSchema>,
) {
  const sessionId = BigInt(state.nextId('conference_session'));
  const session = create(ConferenceSessionSchema, { ...fields, sessionId, etag: '1' });
  return collections.sessions.put(uid, sessionId, session);
}
