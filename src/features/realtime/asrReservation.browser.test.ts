/*
 * Checks the reservation functions against the test service, by counting the prepare requests it
 * has received and by reading the last console line. Before each test, the session is reset and a
 * user is signed in again, because the reservations live in module state that would otherwise
 * carry over from test to test.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { awaitAsrModelReservation, logAsrModelChoice, prepareAsrModel } from './asrReservation.ts';

const call = 'POST /realtime/recordings:prepare-asr-model';
/**
 * Counts only the prepare requests, so other calls, such as those for signing in, don't affect the
 * numbers.
 */
const asked = async () =>
  (await service.requests()).filter((request) => request.call === call).length;
const info = vi.spyOn(console, 'info').mockImplementation(() => {});
const said = () => String(info.mock.lastCall);

beforeEach(async () => {
  resetSession();
  // Forgets the earlier calls but keeps the silent implementation, which is installed once for all
  // tests.
  info.mockClear();
  storeTokens(await service.signIn());
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  await service.reset();
});

test('reuses a recent reservation when a page becomes ready or visible, but not after a change of the mode', async () => {
  // The second call starts while the first is still running, so it joins that request and receives
  // the same object.
  const [first, second] = await Promise.all([
    prepareAsrModel('diarized'),
    prepareAsrModel('diarized'),
  ]);
  expect(first?.modelName).toBe('sample-sentences');
  expect(second).toBe(first);
  expect(await prepareAsrModel('diarized', 'visible')).toBe(first);
  expect(await asked()).toBe(1);
  // A change of the mode isn't covered by the reuse window, so a second request is sent although
  // the first reservation is recent.
  await prepareAsrModel('diarized', 'mode');
  expect(await asked()).toBe(2);
});

test('uses up the reservation for a new recording, but not for a continued one', async () => {
  await prepareAsrModel('diarized');
  // A continued recording leaves the reservation in place. The next call can therefore still
  // announce it, and the one after that finds nothing.
  logAsrModelChoice('diarized', true);
  logAsrModelChoice('diarized', false);
  expect(said()).toContain('预计使用已预留的 Sample sentences（sample-sentences） · 默认模型');
  logAsrModelChoice('diarized', false);
  expect(said()).toContain('没有有效的模型预留');
});

test('sends no requests for five minutes if the service does not support them', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  await service.script(call, { status: 501 });
  expect(await prepareAsrModel('diarized')).toBeUndefined();
  expect(String(warn.mock.lastCall)).toContain('后端尚未提供该接口（HTTP 501');
  // The pause applies to both modes and to each trigger, so even the start of a recording in the
  // other mode sends nothing.
  expect(await prepareAsrModel('multilingual', 'start')).toBeUndefined();
  expect(await asked()).toBe(1);
});

test('delays a recording only briefly if the service is slow', async () => {
  await service.hold(call);
  const begun = performance.now();
  await awaitAsrModelReservation('diarized');
  // The wait lasts 1500 ms. The lower bound of 1400 leaves some room for inexact timers.
  expect(performance.now() - begun).toBeGreaterThan(1400);
  expect(said()).toContain('等待模型预留超过 1.5 秒');
});

test('ignores the response for a user who has signed out', async () => {
  await service.hold(call);
  const answer = prepareAsrModel('diarized');
  // The reset must happen while the request is under way, so wait until the service has received
  // it.
  await expect.poll(asked).toBe(1);
  resetSession();
  await service.release();
  expect(await answer).toBeUndefined();
  expect(info).not.toHaveBeenCalled();
});
