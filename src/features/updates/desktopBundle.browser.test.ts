/*
 * Runs the bundle check and the release target as they behave in a desktop shell, which is
 * imitated by a replaced user agent and a replaced `fetch`. The tests put their answers into a
 * shared table by address, which is emptied before each test. An address without an answer gets an
 * HTML page with status 200.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { currentReleaseTarget } from './releaseTarget.ts';
import { applyWebBundle, checkWebBundle } from './webBundle.ts';

const json = (told: object) => Response.json(told);
let answers: Record<string, () => Response>;

beforeEach(() => {
  answers = {};
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Chrome/130 VorlaneDesktop/2.0');
  vi.spyOn(window, 'fetch').mockImplementation(async (address) => {
    const answer = answers[String(address)];
    return answer
      ? answer()
      : new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } });
  });
});
afterEach(() => vi.restoreAllMocks());

test('finds a bundle that the shell has downloaded, and applies it', async () => {
  // The first answer names no pending version, so `checkWebBundle` waits 2000 ms and asks again;
  // the second one gives 2.3.0. The timers are real, so this test takes about two seconds.
  const states = [{}, { pending: { version: '2.3.0' } }];
  answers['/__vorlane/web-bundle-status'] = () => json(states.shift()!);
  const bundle = await checkWebBundle();
  expect(bundle).toEqual({ kind: 'desktop', version: '2.3.0', path: '' });

  answers['/__vorlane/web-bundle-apply'] = () => new Response(null, { status: 500 });
  expect(await applyWebBundle(bundle!)).toBe(false);
  answers['/__vorlane/web-bundle-apply'] = () => new Response();
  expect(await applyWebBundle(bundle!)).toBe(true);
});

test('finds nothing if the response is an HTML page', async () => {
  expect(await checkWebBundle()).toBeNull();
  expect(await currentReleaseTarget()).toBeUndefined();
});

test('reads the platform and version of the application from the shell', async () => {
  const site = 'https://vorlane.example';
  // `macos` and `arm64` are joined by `releasePlatformId` into the single id `macos-arm64`.
  answers['/__vorlane/desktop-info'] = () =>
    json({ version: '2.0', site_origin: site, platform: 'macos', arch: 'arm64' });
  expect(await currentReleaseTarget()).toEqual({
    platform: 'macos-arm64',
    currentVersion: '2.0',
    downloadOrigin: site,
  });
});
