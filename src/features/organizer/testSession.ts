import { randomUuid } from '#base/random.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';

/** A new session of a published conference, as its organizers let everybody see it. */
export async function publishTestSession(starts_at = new Date().toISOString()) {
  const { items } = await organizerApi.listMyConferences();
  const conference = items.find(({ slug }) => slug === 'harbour-day')!;
  const { conference_id } = conference;
  const form = { title: 'Knots', starts_at };
  const made = await programmeApi.createConferenceSession(conference_id, form, randomUuid());
  const { session_id } = made;
  await programmeApi.publishConferenceSession(conference_id, session_id, true, made.etag);
  return { conference, conference_id, session_id };
}
