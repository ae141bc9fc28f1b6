/*
 * Runs the calls to a HarmonyOS host against simulated hosts of both generations. The hosts live
 * in global properties of the window, which the tests share, so each test installs its own and the
 * cleanup removes them. The first group expects the same behaviour from both generations, and the
 * last one takes over the message exchange of the older host to control when and how it responds.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { installHarmonyHost } from './doubles/harmony.ts';
import { getAppVersion, isNativeShell } from './facts.ts';
import {
  callHarmonyHost,
  onHarmonyInterruption,
  readHarmonyMicrophonePermission,
} from './harmony.ts';
import { isHarmonyHost } from './harmonyHost.ts';

const globals = ['appshell', 'appshellNative', 'vorlaneHarmony'];
/**
 * The properties must be deleted and not just set to undefined, because the lookup of the host
 * tests whether they exist.
 */
const removeHost = () => globals.forEach((name) => Reflect.deleteProperty(window, name));
const hide = () => window.dispatchEvent(new Event('pagehide'));

afterEach(() => {
  // Hiding the page ends open subscriptions and pending requests, so none of them reaches into the
  // next test.
  hide();
  removeHost();
  vi.useRealTimers();
});

describe.each(['appshell', 'legacy'] as const)('the %s host', (generation) => {
  test('provides its permissions, and receives the state of the recording', async () => {
    const host = installHarmonyHost({ generation, decision: 'denied', appVersion: '4.0' });
    expect([isHarmonyHost(), isNativeShell(), getAppVersion()]).toEqual([true, true, '4.0']);
    // Checking doesn't ask the user, so the decision "denied" shows only after the request in the
    // next line.
    expect(await readHarmonyMicrophonePermission()).toEqual({ microphone: 'prompt' });
    expect(await readHarmonyMicrophonePermission(true)).toEqual({ microphone: 'denied' });

    await callHarmonyHost('setRecordingState', { active: true, finishing: false });
    expect(host.inputsOf('WebRecording.setState')).toEqual([{ active: true, finishing: false }]);

    host.answer('Permissions.check', { microphone: 'maybe' });
    await expect(readHarmonyMicrophonePermission()).rejects.toThrow(
      'Invalid Harmony permission status',
    );
  });

  test('reports interruptions until the subscription or the host is removed', async () => {
    const host = installHarmonyHost({ generation });
    const interrupted = vi.fn();
    const subscription = await onHarmonyInterruption(interrupted);
    host.emit('WebRecording', 'interruption');
    expect(interrupted).toHaveBeenCalledTimes(1);

    await subscription.remove();
    host.emit('WebRecording', 'interruption');
    // This second subscription is never removed. The callback stays silent after the next step
    // only because the host is gone.
    await onHarmonyInterruption(interrupted);
    removeHost();
    host.emit('WebRecording', 'interruption');
    expect(interrupted).toHaveBeenCalledTimes(1);
  });
});

test('rejects an invalid recording state without calling the host', async () => {
  const host = installHarmonyHost();
  // The number 1 is truthy but no boolean, and must be refused before it gets to the host.
  await expect(
    callHarmonyHost('setRecordingState', { active: 1, finishing: false }),
  ).rejects.toThrow('Invalid Harmony recording state');
  expect(host.calls).toEqual([]);
});

test('ignores an older HarmonyOS host if the page has another shell, too', () => {
  installHarmonyHost({ generation: 'legacy' });
  // As soon as `appshell` exists, the lookup no longer considers the older bridge, even if the
  // shell is for another platform.
  Object.assign(window, { appshell: { platform: 'desktop', plugins: {} } });
  expect(isHarmonyHost()).toBe(false);
});

describe('a request to an older host', () => {
  // Replaces the host's `postMessage` with one that only records the IDs of the requests, so
  // nothing is answered until a test calls `respond`.
  const silence = () => {
    installHarmonyHost({ generation: 'legacy' });
    const posted: string[] = [];
    Object.assign((window as unknown as { vorlaneHarmony: object }).vorlaneHarmony, {
      postMessage: (message: string) => posted.push(JSON.parse(message).id),
    });
    return posted;
  };
  const respond = (detail: object) =>
    window.dispatchEvent(new CustomEvent('vorlane:harmony-response', { detail }));

  test('fails after a timeout, and ignores the late response', async () => {
    vi.useFakeTimers();
    const posted = silence();
    // The expectation is attached before the clock moves, or else the rejection would occur with
    // nobody handling it.
    const late = expect(callHarmonyHost('getPermissions')).rejects.toThrow(
      'Harmony host timed out',
    );
    await vi.advanceTimersByTimeAsync(15_000);
    await late;

    const next = callHarmonyHost('openSettings');
    // The response to the expired request comes first and reports a failure. If it were matched to
    // the wrong request, `next` would reject.
    respond({ id: posted[0], ok: false });
    respond({ id: posted[1], ok: true, data: 'opened' });
    expect(await next).toBe('opened');
  });

  test('fails when the page is hidden, and works again afterwards', async () => {
    const posted = silence();
    const calls = [callHarmonyHost('getPermissions'), callHarmonyHost('openSettings')];
    hide();
    for (const call of calls) await expect(call).rejects.toThrow('Harmony page closed');

    const next = callHarmonyHost('getPermissions');
    // The text "true" isn't the boolean, so the request has to fail.
    respond({ id: posted[2], ok: 'true' });
    await expect(next).rejects.toThrow('Harmony host request failed');
  });
});
