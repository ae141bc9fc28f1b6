/*
 * Runs takeBackStarts against a test service that loses either the response or the request of a
 * start. Once openBroadcast has failed, the loss is lifted and the result is read from the
 * service: whether the session is live, or which requests arrived.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { publishTestSession } from '../testSession.ts';
import { openBroadcast } from './openBroadcast.ts';
import { takeBackStarts } from './takeBackStarts.ts';
import { unansweredStart } from './unansweredStart.ts';

/**
 * Reads the user at each call, so it works only after the sign-in in beforeEach.
 */
const takeBack = () => takeBackStarts(useAuthStore.getState().user!.id);

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

test('ends a broadcast that the service opened although its response was lost', async () => {
  const { conference, ...session } = await publishTestSession();
  const wanted = { ...testTarget, ...session };
  const isLive = async () =>
    (await conferenceApi.getConferenceSession(conference.slug, session.session_id)).session.live;
  await service.script('POST *broadcasts:prepare', { drop: 'answer' }, 99);
  await expect(openBroadcast(wanted)).rejects.toThrow();
  // Ends the scripted loss, because takeBack learns the broadcast's id from the response to its
  // own prepare call.
  await service.reset();
  const start = unansweredStart(wanted);
  const record = start.read()!;
  // Not awaited yet, so that the start is already listed but gets removed before takeBackStarts
  // reads it again under the lock. The keys then differ, and nothing is withdrawn.
  const tooLate = takeBack();
  // Another window has repeated the start and got a response.
  start.remove();
  await tooLate;
  expect(await isLive()).toBe(true);
  start.write(record);
  await takeBack();
  expect(await isLive()).toBe(false);
  // A start that is repeated and gets a response opens a broadcast that must stay open.
  await openBroadcast(wanted);
  await takeBack();
  expect(await isLive()).toBe(true);
});

test("doesn't open a broadcast only to end it if the service never received the start", async () => {
  const { conference: _, ...session } = await publishTestSession();
  await service.script('POST *broadcasts:prepare', { drop: 'request' }, 99);
  await expect(openBroadcast({ ...testTarget, ...session })).rejects.toThrow();
  await service.reset();
  // The session has no open broadcast here, so takeBack has to return before its prepare call.
  await takeBack();
  const calls = (await service.requests()).map(({ path }) => path);
  expect(calls.filter((path) => path.endsWith(':prepare'))).toEqual([]);
});
