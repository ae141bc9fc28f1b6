/*
 * Goes through the real steps of an organizer against the test service, each using the result of
 * the one before: sign in, find the conference, create a session, publish it, prepare its
 * broadcast.
 */
import { service } from '#base/testing/service.ts';
import { randomUuid } from '#base/random.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { organizerApi, ownBroadcastApi, programmeApi } from '#records/conferences/api.ts';
import { buildConferenceRecordingTarget } from '#records/conferences/target.ts';

/** Signs an organizer in and begins a broadcast of a new session. */
export async function openBroadcast(title: string) {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const { items } = await organizerApi.listMyConferences();
  // The service's test data must contain this conference, or the next line throws.
  const conference = items.find(({ slug }) => slug === 'harbour-day')!;
  const { conference_id: id } = conference;
  const form = { title, starts_at: '2030-01-01T09:00:00Z' };
  const made = await programmeApi.createConferenceSession(id, form, randomUuid());
  const { session_id } = made;
  // Publishing needs the `etag` from the creation, so nothing may change the session in between.
  const session = await programmeApi.publishConferenceSession(id, session_id, true, made.etag);
  const key = randomUuid();
  const { broadcast_id } = await ownBroadcastApi.prepareConferenceBroadcast(id, session_id, key);
  return { ...buildConferenceRecordingTarget(conference, session), broadcast_id };
}
