/*
 * Follows a release from the scripted answer of the service through the check and the store to the
 * download address. The page runs in an imitated Linux shell of version 1.0.1653. Shell, local
 * storage, store and service are set up again before each test, because a dismissed version or the
 * time of a check would otherwise change the next result.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { checkLatestRelease, releaseDownloadUrl } from './releases.ts';
import { useReleaseUpdateStore } from './releaseStore.ts';

const latest = 'GET /app/releases/latest';
const answer = (version: string, url = '/app.zip', times = 1) =>
  service.script(latest, { status: 200, body: { version, url } }, times);
const asked = async () => (await service.requests()).filter(({ call }) => call === latest);
const updates = () => useReleaseUpdateStore.getState();

beforeEach(async () => {
  installDesktopShell({ os: 'linux', arch: 'x64', appVersion: '1.0.1653' });
  localStorage.clear();
  useReleaseUpdateStore.setState(useReleaseUpdateStore.getInitialState());
  await service.reset();
});
afterEach(() => vi.useRealTimers());

// A path such as `/app.zip` is judged after the download site has been put in front of it. An
// unsuitable address gives an error even though the version is newer.
test.each([
  ['1.0.1654', '/app.zip', 'available'],
  ['1.0.1654', 'https://files.example/app.zip', 'available'],
  ['1.0.1654', 'http://files.example/app.zip', 'error'],
  ['1.0.1654', 'javascript:alert(1)', 'error'],
  ['1.0.1654', '', 'error'],
  ['1.0.1653', '/app.zip', 'current'],
])('for version %s at "%s", returns the status %s', async (version, url, status) => {
  await answer(version, url);
  expect((await checkLatestRelease()).status).toBe(status);
  expect((await asked())[0]?.query).toEqual({ platform: 'linux-x64' });
});

test('offers no releases in an unknown shell or in a browser', async () => {
  // Linux needs an architecture here, so the empty one leaves no target. Removing `appshell` then
  // turns the page into a plain browser page.
  installDesktopShell({ os: 'linux', arch: '', appVersion: '1.0' });
  expect(await checkLatestRelease()).toEqual({ status: 'unsupported' });
  Reflect.deleteProperty(window, 'appshell');
  expect(await checkLatestRelease()).toEqual({ status: 'unsupported' });
});

test('shows a release once, and again when the user looks for updates', async () => {
  // Three answers for the three checks before the 503.
  await answer('2.0', '/app.zip', 3);
  await updates().check();
  expect(updates().release).toMatchObject({ version: '2.0', currentVersion: '1.0.1653' });

  updates().dismiss();
  // Clears the version in memory, so that only the one in local storage can hold back 2.0 in the
  // next check.
  useReleaseUpdateStore.setState({ notified: null });
  await updates().check();
  expect(updates().release).toBeNull();
  await updates().check(true);
  expect(updates().release?.version).toBe('2.0');

  await service.script(latest, { status: 503 });
  expect(await updates().check()).toEqual({ status: 'error' });
  expect(updates().release?.version).toBe('2.0');
});

test('waits an hour between automatic checks, or a minute after an error', async () => {
  // Only `Date` is replaced. `expect.poll` needs timers that really run.
  vi.useFakeTimers({ toFake: ['Date'] });
  const check = async (minutesLater: number) => {
    vi.setSystemTime(Date.now() + minutesLater * 60_000);
    updates().checkAutomatically();
    await expect.poll(() => updates().checking).toBe(false);
    return (await asked()).length;
  };
  await answer('1.0');
  expect(await check(0)).toBe(1);
  // After 59 minutes the hour isn't over, and one more minute completes it. That second check
  // fails, so the pause shrinks to a minute: the first half minute is too short, the second is
  // enough.
  expect(await check(59)).toBe(1);
  await service.script(latest, { status: 503 });
  expect(await check(1)).toBe(2);
  expect(await check(0.5)).toBe(2);
  expect(await check(0.5)).toBe(3);
});

// On a Mac, the address of the file is ignored in favour of the download page. Elsewhere, only a
// path gets the site in front of it.
test.each([
  ['macos-arm64', 'https://files.example/app.dmg', 'https://vorlane.example/download'],
  ['windows-x64', '/app.exe', 'https://vorlane.example/app.exe'],
  ['windows-x64', 'https://files.example/app.exe', 'https://files.example/app.exe'],
])('on %s, the release %s is downloaded from %s', (platform, url, address) => {
  const downloadOrigin = 'https://vorlane.example';
  const release = { platform, url, downloadOrigin, currentVersion: '1', version: '2' };
  expect(releaseDownloadUrl(release)).toBe(address);
});
