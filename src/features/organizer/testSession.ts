/*
 * Prepares a session through the conference APIs: it finds the conference, creates the session,
 * and publishes it with the `etag` that the creation returned.
 */
import { randomUuid } from '#base/random.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';

/** Creates a session in a published conference, and publishes it. */
export async function publishTestSession(starts_at = new Date().toISOString()) {
  const { items } = await organizerApi.listMyConferences();
  // If no conference has this slug, the destructuring below throws.
  const conference = items.find(({ slug }) => slug === 'harbour-day')!;
  const { conference_id } = conference;
  const form = { title: 'Knots', starts_at };
  const made = await programmeApi.createConferenceSession(conference_id, form, randomUuid());
  const { session_id } = made;
  await programmeApi.publishConferenceSession(conference_id, session_id, true, made.etag);
  return { conference, conference_id, session_id };
}
