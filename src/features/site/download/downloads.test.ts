/*
 * Tests how the download manifest and the newest releases are read, including the errors for bad
 * answers. Parsing is tested directly; the loading functions run against a stubbed global `fetch`,
 * which is restored after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fetchDownloadManifest, parseDownloadManifest } from './downloadManifest.ts';
import { fetchLatestReleases } from './latestReleases.ts';

/**
 * Never aborted, so failures reach the tests as the functions' own errors and not as abort errors.
 */
const { signal } = new AbortController();
afterEach(() => vi.unstubAllGlobals());

test('parses a manifest, and names the mistake in an invalid one', () => {
  // The date has no such month or day on purpose: only the digit pattern is checked. The spaces
  // around it show that text is trimmed before that check.
  const ios = (testflight_url: string) => ({ updated_at: ' 2025-13-45 ', ios: { testflight_url } });
  expect(parseDownloadManifest(ios(' https://apps.apple.com/app/id1 '))).toEqual({
    updatedAt: '2025-13-45',
    ios: { testflightUrl: 'https://apps.apple.com/app/id1' },
  });
  expect(parseDownloadManifest({ updated_at: '2025-01-02', ios: null }).ios).toBeNull();
  // Each manifest fails at one check. `updated_at` is checked before `ios`, so the cases about the
  // date can leave `ios` out. `toThrow` with a string looks for a part of the message, so `ios 缺失`
  // is enough.
  for (const [manifest, complaint] of [
    [[], 'downloads.json 必须是对象'],
    [{ updated_at: ' ' }, 'updated_at 必须是非空字符串'],
    [{ updated_at: '2025-1-2' }, 'updated_at 必须是 YYYY-MM-DD'],
    [{ updated_at: '2025-01-02' }, 'ios 缺失'],
    [ios(''), 'ios.testflight_url 必须是非空字符串'],
    [ios('apps'), 'ios.testflight_url 不是合法 URL："apps"'],
    [ios('http://apps.apple.com'), 'ios.testflight_url 必须是 https 地址'],
  ] as const) {
    expect(() => parseDownloadManifest(manifest)).toThrow(complaint);
  }
});

test('rejects the start page that a site without a manifest returns', async () => {
  // A `Response` has status 200 by default, so only the content type can give the start page away.
  vi.stubGlobal(
    'fetch',
    async () => new Response('<html>', { headers: { 'content-type': 'text/html' } }),
  );
  await expect(fetchDownloadManifest(signal)).rejects.toMatchObject({
    kind: 'unavailable',
    message: expect.stringContaining('text/html'),
  });
});

/** Stubs the response for each platform. The default is status 404. */
function answerReleases(answers: Record<string, Response>) {
  // The platform is cut from the query without decoding, which works because the names contain
  // only letters, digits and hyphens.
  vi.stubGlobal('fetch', async (address: string) => {
    const platform = address.split('platform=')[1]!;
    return answers[platform] ?? new Response(null, { status: 404 });
  });
}

/**
 * `later` is a field that the expected results leave out: an additional field in the answer must
 * not make reading fail.
 */
const release = (platform: string, url: string, version = '2.0') =>
  Response.json({ platform, version, url, later: true });

test("returns the newest releases, even if the service doesn't know Linux yet", async () => {
  // Windows and macOS on arm64 have no answer here, so they get status 404 and become null. Linux
  // becomes null from status 400, which is allowed for that platform alone. Plain HTTP is accepted
  // because the host is localhost.
  answerReleases({
    android: release('android', 'https://vorlane.example/a.apk'),
    'macos-x64': release('macos-x64', 'http://localhost:8080/x.dmg'),
    'linux-x64': new Response(null, { status: 400 }),
  });
  expect(await fetchLatestReleases(signal)).toEqual({
    android: { version: '2.0', url: 'https://vorlane.example/a.apk' },
    windows: null,
    linux: null,
    macosArm64: null,
    macosX64: { version: '2.0', url: 'http://localhost:8080/x.dmg' },
  });
});

// Status 400 is an error here, unlike for Linux above. The third case answers a Windows request
// with an Android release, which the comparison of platforms must refuse.
test.each([
  ['status 400', new Response(null, { status: 400 }), '返回 400'],
  ['invalid JSON', new Response('{'), '数据无效'],
  ['another platform', release('android', 'https://vorlane.example/a'), '数据不完整'],
  ['no version', release('windows-x64', 'https://vorlane.example/a', ''), '数据不完整'],
  ['a URL without encryption', release('windows-x64', 'http://vorlane.example/a'), '数据不完整'],
])('returns no release at all if the service responds with %s', async (_, answer, message) => {
  // The other platforms get status 404, which is no error, so the rejection can come only from the
  // Windows answer.
  answerReleases({ 'windows-x64': answer });
  await expect(fetchLatestReleases(signal)).rejects.toThrow(message);
});
