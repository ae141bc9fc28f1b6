/*
 * These tests drive the permission guard against a double of the Harmony host that refuses the
 * microphone unless a test says otherwise. A typical test starts a capture without awaiting it,
 * waits until the guard reports a pending question, then changes the host's answer or ends the
 * question, and finally awaits the outcome. The guard keeps its waiting capture in module state,
 * so each question has to be ended before the next test begins.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { installHarmonyHost } from '#hosts/doubles/harmony.ts';
import type { HostDouble } from '#hosts/doubles/plugins.ts';
import {
  cancelMicrophoneGuard,
  ensureMicrophoneAccess,
  pendingMicrophoneGuard,
  recheckMicrophoneGuard,
  subscribeMicrophoneGuard,
} from './guard.ts';
import { openPermissionSettings } from './permissions.ts';

/**
 * Without these globals the guard sees an ordinary browser. The first test also calls this itself,
 * before the cleanup does.
 */
const removeHost = () => {
  Reflect.deleteProperty(window, 'appshell');
  Reflect.deleteProperty(window, 'appshellNative');
};
const waitForQuestion = () => expect.poll(pendingMicrophoneGuard).toBeDefined();
let host: HostDouble;

beforeEach(() => {
  host = installHarmonyHost({ microphone: 'denied' });
});
afterEach(removeHost);

test('does not ask in a browser, which asks by itself', async () => {
  removeHost();
  expect(await ensureMicrophoneAccess('record')).toBe('granted');
  expect(await openPermissionSettings()).toBe(false);
});

test('sends only one request if two captures start together', async () => {
  host = installHarmonyHost({ microphone: 'prompt', decision: 'granted' });
  const answers = await Promise.all([
    ensureMicrophoneAccess('record'),
    ensureMicrophoneAccess('dictation'),
  ]);
  expect(answers).toEqual(['granted', 'granted']);
  // Both calls share one request, although their reasons differ.
  expect(host.inputsOf('Permissions.request')).toHaveLength(1);
});

test('waits until the user allows a refused microphone in the system settings', async () => {
  const changes = vi.fn();
  const unsubscribe = subscribeMicrophoneGuard(changes);
  const access = ensureMicrophoneAccess('voiceprint');
  await waitForQuestion();
  expect(pendingMicrophoneGuard()).toBe('voiceprint');
  // A refused permission goes straight to waiting, without another request to the host.
  expect(host.inputsOf('Permissions.request')).toEqual([]);
  expect(await openPermissionSettings()).toBe(true);

  // The host still refuses, so this check must leave the capture waiting.
  await recheckMicrophoneGuard();
  expect(pendingMicrophoneGuard()).toBe('voiceprint');
  host.answer('Permissions.check', { microphone: 'granted' });
  await recheckMicrophoneGuard();
  expect(await access).toBe('granted');
  // One call for the start of the waiting and one for its end; the fruitless check in between
  // tells nobody.
  expect(changes).toHaveBeenCalledTimes(2);
  unsubscribe();
});

test('fails if the user allows the microphone much later', async () => {
  const access = ensureMicrophoneAccess('dictation');
  await waitForQuestion();
  // Only `Date` is faked, so real timers keep running. The clock jumps 11 minutes past the moment
  // the capture asked.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  host.answer('Permissions.check', { microphone: 'granted' });
  // The check releases the capture, which then rejects because the request is too old.
  // `allSettled` turns that rejection into a value to inspect.
  const [answer] = await Promise.allSettled([access, recheckMicrophoneGuard()]);
  expect(answer).toMatchObject({ reason: { name: 'SpokenError' } });
  // A new call counts its time from now, so the same permission is accepted.
  expect(await ensureMicrophoneAccess('dictation')).toBe('granted');
});

test.each([
  ['closing the question', cancelMicrophoneGuard],
  ['a change of the account', resetSession],
])('%s blocks the capture', async (_title, end) => {
  const access = ensureMicrophoneAccess('record');
  await waitForQuestion();
  end();
  expect(await access).toBe('blocked');
  expect(pendingMicrophoneGuard()).toBeUndefined();
});

test('a late response does not ask the next user for the permission', async () => {
  let release: (answer: object) => void = () => undefined;
  // The host's answer is held back until `release` is called, so the session can be reset while
  // the check is under way.
  host.answer('Permissions.check', new Promise((resolve) => (release = resolve)));
  const access = ensureMicrophoneAccess('record');
  // Resetting before the host was called would not test a late response.
  await expect.poll(() => host.calls).toHaveLength(1);
  resetSession();
  release({ microphone: 'denied' });
  // The refusal arrives in a new session, so the guard answers "blocked" instead of opening a
  // question.
  expect(await access).toBe('blocked');
  expect(pendingMicrophoneGuard()).toBeUndefined();
});

test('asks the user to open the system settings if the host fails', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  host.answer('Permissions.check', new Error('no answer'));
  host.answer('Permissions.request', new Error('no answer'));
  const access = ensureMicrophoneAccess('record');
  await waitForQuestion();
  // The failure leaves the capture waiting like a refusal does, so it has to be cancelled before
  // its outcome can be awaited.
  cancelMicrophoneGuard();
  expect(await access).toBe('blocked');
  expect(log).toHaveBeenCalled();
  log.mockRestore();
});
