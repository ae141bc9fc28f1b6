/*
 * Tests the adapters that this folder builds from the plugins of a desktop shell, here a fake one
 * put in place by `installDesktopShell`. The tests call adapters as the page would and compare the
 * inputs that the fake has recorded under names such as `SystemShell.setTray`. In the other
 * direction, `host.emit` plays an event of the shell. The state in `desktopShellState` and the
 * globals on `window` outlive a test, so a hook resets them before the next one starts.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { setLanguage } from '#i18n/languages.ts';
import { installDesktopShell } from '../doubles/desktop.ts';
import type { HostDouble } from '../doubles/plugins.ts';
import { getDesktopInfo, getPublicSiteOrigin, isDesktopHost } from '../facts.ts';
import { getAssistantWindowAdapter } from './assistantWindow.ts';
import { getDeepLinkAdapter } from './deepLink.ts';
import { getLifecycleAdapter, onMainWindowWillHide, setDesktopQuitGuard } from './lifecycle.ts';
import { getLocaleAdapter } from './locale.ts';
import { getRecordingPermissionsAdapter } from './permissions.ts';
import { getSystemAudioAdapter } from './systemAudio.ts';
import { desktopShellState } from './systemShell.ts';
import { getTrayAdapter } from './tray.ts';

/**
 * A shallow copy, taken while the module loads and so before a test can change the state.
 */
const firstState = { ...desktopShellState };
/**
 * Gives undefined if the method was never called, so a comparison with an expected object then
 * fails.
 */
const newest = (host: HostDouble, name: string) => host.inputsOf(name).at(-1);

beforeEach(async () => {
  await setLanguage('zh');
  // Writes into the existing object, because the imported binding can't be replaced and other
  // modules hold the same object. A key added by a test would survive this.
  Object.assign(desktopShellState, firstState);
  // Otherwise a global from an earlier test, such as the `vorlaneDesktop` of the older shell
  // below, would still be found by the next test.
  Reflect.deleteProperty(window, 'appshell');
  Reflect.deleteProperty(window, 'vorlaneDesktop');
});

test('returns the device and the site of the shell', () => {
  installDesktopShell({ os: 'win32', arch: 'x64', appVersion: '3.0' });
  expect(isDesktopHost()).toBe(true);
  // The shell's `os` and `arch` come back under the names `platform` and `architecture`.
  expect(getDesktopInfo()).toMatchObject({
    platform: 'win32',
    architecture: 'x64',
    appVersion: '3.0',
  });
  expect(getPublicSiteOrigin()).toBe(location.origin);
});

test('the tray follows the session, the recording and the language', async () => {
  const host = installDesktopShell({ os: 'linux' });
  const tray = getTrayAdapter()!;
  getLifecycleAdapter()!.setAuthenticated(false);
  expect(newest(host, 'SystemShell.setTray')).toEqual({ visible: false });
  expect(newest(host, 'SystemShell.setHideBehavior')).toEqual({ intercept: false, action: 'hide' });

  getLifecycleAdapter()!.setAuthenticated(true);
  tray.updateRecordingState({ active: true });
  // Repeated on purpose: an unchanged recording state must not send the tray again.
  tray.updateRecordingState({ active: true });
  await setLanguage('en');
  // The page's texts change first, then the shell is told through the adapter. The English labels
  // are expected only after both steps.
  getLocaleAdapter()!.setLanguage('en');
  expect(newest(host, 'SystemShell.setTray')).toEqual({
    visible: true,
    tooltip: 'Vorlane Voice notes',
    items: [
      { role: 'show', label: 'Open Vorlane' },
      { id: 'finish-recording', label: 'Finish recording' },
      { role: 'separator' },
      { role: 'quit', label: 'Quit Vorlane' },
    ],
  });
  // Four changes give four calls: signed out, signed in, recording active, language changed. The
  // repeated `active: true` adds none.
  expect(host.inputsOf('SystemShell.setTray')).toHaveLength(4);
  expect(newest(host, 'SystemShell.setMenuLabels')).toMatchObject({
    labels: { about: 'About Vorlane', minimize: 'Minimize' },
  });
});

test('the tray starts a recording after the window is shown', async () => {
  const host = installDesktopShell();
  // The expectation runs inside the callback, so it sees only the calls made up to that moment.
  // This checks the order: the window is requested before the recording starts.
  const shown = vi.fn(() => expect(host.inputsOf('SystemShell.mainWindow')).toHaveLength(1));
  const stop = getTrayAdapter()!.onStartRecording(shown);
  // Another item of the same tray comes first. It must not reach this callback, which is why one
  // call is expected in the end.
  host.emit('SystemShell', 'trayItem', { id: 'finish-recording' });
  host.emit('SystemShell', 'trayItem', { id: 'start-recording' });
  await expect.poll(() => shown).toHaveBeenCalledTimes(1);

  stop();
  host.emit('SystemShell', 'trayItem', { id: 'start-recording' });
  // After `stop`, the item neither starts a recording nor brings up the window, so the count stays
  // at one.
  expect(host.inputsOf('SystemShell.mainWindow')).toHaveLength(1);
});

test('removes the quit guard of an earlier page, and sends only changes afterwards', () => {
  const host = installDesktopShell();
  setDesktopQuitGuard(false);
  setDesktopQuitGuard(true);
  setDesktopQuitGuard(true);
  getLifecycleAdapter()!.recordingSafeToQuit();
  // The first `false` is sent although this page has set no guard, since an earlier page may have
  // left one. Then `true` sends the guard, the second `true` sends nothing, and
  // `recordingSafeToQuit` removes the guard: three inputs. The reason is in Chinese because the
  // hook selects 'zh'.
  expect(host.inputsOf('SystemShell.preventQuit')).toEqual([
    { reason: null },
    expect.objectContaining({ reason: '当前正在录音，是否退出？', waitMs: 8000 }),
    { reason: null },
  ]);
});

test('logs a failed call of the shell and goes on', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const host = installDesktopShell();
  host.answer('SystemShell.setTray', new Error('no tray'));
  getLifecycleAdapter()!.setAuthenticated(true);
  // `setAuthenticated` returns nothing that could be awaited, so the failure shows up only in the
  // log, some time later.
  await expect.poll(() => log).toHaveBeenCalledWith('[desktop] setTray failed', expect.any(Error));
  log.mockRestore();
});

test('only the main window has these adapters', () => {
  installDesktopShell({ windowId: 'transcript' });
  const adapters = [
    getTrayAdapter(),
    getLifecycleAdapter(),
    getLocaleAdapter(),
    getDeepLinkAdapter(),
    getAssistantWindowAdapter(),
  ];
  // Keeps the adapters that do exist, so a failing test shows which ones they are.
  expect(adapters.filter(Boolean)).toEqual([]);
  // Other windows still get a function for unsubscribing, so callers needn't check which window
  // they are in.
  expect(onMainWindowWillHide(() => undefined)()).toBeUndefined();
});

test('an older shell brings its own adapters', () => {
  const tray = { updateRecordingState: () => undefined };
  // The tray is handed on as the very same object, but an empty `systemAudio` object doesn't count
  // as an adapter.
  const older = { desktopRuntime: true, platform: 'win32', tray, systemAudio: {} };
  Object.assign(window, { vorlaneDesktop: older });
  expect(isDesktopHost()).toBe(true);
  expect(getTrayAdapter()).toBe(tray);
  expect(getSystemAudioAdapter()).toBeUndefined();
});

test('the assistant window gets its former size back when it is expanded', async () => {
  const host = installDesktopShell();
  // Opens the window through the plugin itself, because the adapter has no action that opens one.
  const open = host.plugins.Windows!.open as (window: object) => Promise<void>;
  await open({ id: 'vorlane-assistant', bounds: { width: 500, height: 700 } });
  const assistant = getAssistantWindowAdapter()!;
  // The second collapse must not replace the remembered size. If it did, expanding would restore
  // 360 by 56 instead of 500 by 700.
  for (const action of ['collapse', 'collapse', 'expand'] as const)
    expect(await assistant.control(action)).toBe(true);
  expect(newest(host, 'Windows.setBounds')).toEqual({
    id: 'vorlane-assistant',
    bounds: { width: 500, height: 700 },
    minWidth: 320,
    minHeight: 400,
    resizable: true,
  });
  expect(await assistant.control('close')).toBe(true);
  // A closed window is no longer listed, so collapsing it gives false instead of an error.
  expect(await assistant.control('collapse')).toBe(false);
});

test.each([
  ['granted', 'granted'],
  ['prompt', 'not-determined'],
  ['denied', 'denied'],
  ['unsupported', 'restricted'],
] as const)('maps the microphone permission "%s" to "%s"', async (microphone, state) => {
  installDesktopShell({ microphone });
  const permissions = getRecordingPermissionsAdapter()!;
  expect(await permissions.get()).toEqual({
    microphone: state,
    systemAudio: 'unknown',
    systemAudioSupported: true,
  });
  // An undecided permission can still be granted on request, whereas a denied or unsupported
  // microphone resolves with false.
  expect(await permissions.requestMicrophone()).toBe(
    microphone === 'granted' || microphone === 'prompt',
  );
});

describe('system audio', () => {
  test('passes on the sound of its own capture until it is stopped', async () => {
    const host = installDesktopShell();
    const capture = getSystemAudioAdapter()!;
    const heard: number[][] = [];
    capture.onData((pcm) => heard.push([...pcm]));
    expect(await capture.start()).toEqual({ started: true });
    // The adapter chooses the session id itself, so the test has to read it from the recorded
    // call.
    const { sessionId } = newest(host, 'SystemAudio.start') as { sessionId: string };
    host.emit('SystemAudio', 'data', { sessionId, pcm: btoa('\u0001\u0002') });
    // Sound of another session arrives through the same event and must be dropped. So must sound
    // that arrives after `stop`, which leaves only the bytes 1 and 2.
    host.emit('SystemAudio', 'data', { sessionId: 'another', pcm: btoa('\u0003') });
    await capture.stop();
    host.emit('SystemAudio', 'data', { sessionId, pcm: btoa('\u0004') });
    expect(heard).toEqual([[1, 2]]);
    expect(host.inputsOf('SystemAudio.stop')).toEqual([{ sessionId }]);
  });

  test('ends with its page', async () => {
    const host = installDesktopShell();
    await getSystemAudioAdapter()!.start();
    window.dispatchEvent(new PageTransitionEvent('pagehide'));
    // The input of `start` holds just the session id, so equal lists mean that the same session
    // was stopped.
    await expect
      .poll(() => host.inputsOf('SystemAudio.stop'))
      .toEqual(host.inputsOf('SystemAudio.start'));
  });

  test('a capture that is stopped before it starts never calls the shell', async () => {
    const host = installDesktopShell();
    const capture = getSystemAudioAdapter()!;
    await capture.stop();
    expect(await capture.start()).toEqual({ started: false, reason: 'cancelled' });
    // Looks at the calls of all plugins, not only at those for system audio.
    expect(host.calls).toEqual([]);
  });
});
