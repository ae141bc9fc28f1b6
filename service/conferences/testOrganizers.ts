/*
 * Changes a conference's organizers for a test through the admin API: it signs in as an
 * administrator, finds the conference in the admin list and posts it back with the given user ids.
 */
import { expect } from 'vitest';
import type { TestClient } from '../testClient.ts';

/** Sets which users organize a conference together with its owner. */
export async function letHelp(client: TestClient, conferenceId: string, ...userIds: string[]) {
  const { accessToken: admin } = await client.signIn('admin@example.com');
  const { body } = await client.ask('GET /admin/conferences?page.limit=50', undefined, admin);
  type Listed = { conference: { conferenceId: string; etag: string }; organizerUserId: string };
  // A conference that isn't on the fetched page makes the destructuring throw, so the test stops
  // here.
  const { conference, organizerUserId } = (body.conferences as Listed[]).find(
    (each) => each.conference.conferenceId === conferenceId,
  )!;
  const expectedEtag = conference.etag;
  const additionalAdministrators = { userIds };
  // Later keys win over those spread from the listed conference.
  const change = { ...conference, organizerUserId, expectedEtag, additionalAdministrators };
  const path = `POST /admin/conferences/${conferenceId}:update`;
  expect((await client.ask(path, change, admin)).status).toBe(200);
}
