import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { publishTestSession } from '../testSession.ts';
import { openBroadcast } from './openBroadcast.ts';
import { takeBackStarts } from './takeBackStarts.ts';
import { unansweredStart } from './unansweredStart.ts';

const takeBack = () => takeBackStarts(useAuthStore.getState().user!.id);

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

test('a session does not stay on the air because the answer to its start was lost', async () => {
  const { conference, ...session } = await publishTestSession();
  const wanted = { ...testTarget, ...session };
  const isLive = async () =>
    (await conferenceApi.getConferenceSession(conference.slug, session.session_id)).session.live;
  await service.script('POST *broadcasts:prepare', { drop: 'answer' }, 99);
  await expect(openBroadcast(wanted)).rejects.toThrow();
  await service.reset();
  const start = unansweredStart(wanted);
  const asked = start.read()!;
  const tooLate = takeBack();
  // Another window has begun it again, with an answer.
  start.remove();
  await tooLate;
  expect(await isLive()).toBe(true);
  start.write(asked);
  await takeBack();
  expect(await isLive()).toBe(false);
  // Whoever tries again has a broadcast that is not over.
  await openBroadcast(wanted);
  await takeBack();
  expect(await isLive()).toBe(true);
});

test('what the service has never heard of is not opened to be taken back', async () => {
  const { conference: _, ...session } = await publishTestSession();
  await service.script('POST *broadcasts:prepare', { drop: 'request' }, 99);
  await expect(openBroadcast({ ...testTarget, ...session })).rejects.toThrow();
  await service.reset();
  await takeBack();
  const calls = (await service.requests()).map(({ path }) => path);
  expect(calls.filter((path) => path.endsWith(':prepare'))).toEqual([]);
});
