/*
 * Checks the conversion of stored data from end to end. The test first creates a suggestion, a
 * session with a broadcast and a sign-in through the API, then rewrites their records in older
 * forms during a restart. After that start it looks at the results through the same API, and a
 * second restart reads one table directly.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { State } from './core/state.ts';
import { TestClient } from './testClient.ts';

type Kept = Record<string, unknown>;

test('converts data that an earlier version stored in another form', async () => {
  const client = new TestClient();
  await client.start();
  const { refreshToken } = await client.signIn('sam@example.com');
  const open = async () => {
    const { suggestions = [] } = (await client.ask('GET /suggestions')).body;
    return (suggestions as { suggestionId: string }[]).map(({ suggestionId }) => suggestionId);
  };
  // Suggestions may appear only some time after the sign-in, and `decided` needs one.
  await expect.poll(open).not.toEqual([]);
  const [decided] = await open();
  const { conferences } = (await client.ask('GET /organizer/conferences')).body;
  const { conferenceId, slug } = (conferences as { conferenceId: string; slug: string }[])[0]!;
  const sessions = `/organizer/conferences/${conferenceId}/sessions`;
  const session = { title: 'To come', startsAt: '2030-01-01T09:00:00Z' };
  const { sessionId, etag } = (await client.ask(`POST ${sessions}`, { session })).body;
  const path = `POST ${sessions}/${sessionId as string}`;
  await client.ask(`${path}:publish`, { expectedEtag: etag, published: true });
  await client.ask(`${path}:attach-moment`, { momentId: '1' });
  const broadcast = async () => {
    const { body } = await client.ask(`GET /conferences/${slug}/sessions/${sessionId as string}`);
    return (body.detail as { broadcast?: object }).broadcast;
  };
  // Without this check, the later `toBeUndefined` would also pass if the broadcast had never been
  // visible.
  expect(await broadcast()).toBeDefined();

  await client.restart(() => {
    const state = new State(client.folder);
    const broadcasts = state.table<Kept & { stretches: Kept[] }>('broadcast_recording');
    // Lifts the only stretch into the record itself. The missing `stretches` key makes
    // `changeBroadcasts` rebuild the list, and `isRehearsal` survives that step for
    // `changeRehearsals`.
    for (const [id, { stretches, ...about }] of broadcasts.entries())
      broadcasts.put(id, { ...about, ...stretches[0], isRehearsal: true } as never);
    const sessions = state.table<Kept>('sessions');
    for (const [id, { uid, token }] of sessions.entries()) sessions.put(id, { uid, token });
    // The suggestion itself is still stored, so `changeSuggestions` must find it under uid 1 and
    // delete it.
    state.table<Kept>('settled_suggestion').put(decided!, { uid: 1, reason: 2 });
    state.table<Kept>('chat_turn').put('1 asked', { uid: 1, sessionId: 'one', events: ['Hello'] });
    state.close();
    // The first start has already marked this folder as current, so the conversion would not run
    // again with `format` in place.
    rmSync(join(client.folder, 'format'));
  });

  expect(await open()).not.toContain(decided);
  expect(await broadcast()).toBeUndefined();
  // This token was issued before the conversion gave the session a new key.
  const renew = () => client.ask('POST /auth/refresh', { refresh_token: refreshToken });
  expect((await renew()).status).toBe(200);
  // The response may be lost, so the same refresh token must work a second time.
  expect((await renew()).status).toBe(200);
  const { moments } = (await client.ask('GET /moments')).body as { moments: { id: string }[] };
  expect((await client.ask(`DELETE /moments/${moments[0]!.id}`)).status).toBe(200);
  await client.restart(() => {
    const state = new State(client.folder);
    expect(state.table('chat_turn').all()).toEqual([{ uid: 1, sessionId: 'one' }]);
    state.close();
  });
  await client.stop();
});
