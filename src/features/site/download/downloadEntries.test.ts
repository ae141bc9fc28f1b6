/*
 * Checks the order of the download entries, the choice of install guides, the detection of the
 * desktop platform and the link for the mini program. The functions get plain data and user agent
 * strings, so no test needs a browser or a network.
 */
import { expect, test } from 'vitest';
import { buildDownloadEntries } from './downloadEntries.ts';
import { buildInstallGuides } from './installGuides.ts';
import type { ReleaseSet } from './latestReleases.ts';
import { chooseMiniProgramDownloadLink } from './miniProgramLink.ts';
import { detectDesktopPlatform, type DesktopPlatform } from '#hosts/visitorDevice.ts';

const release = { version: '2.0', url: 'https://vorlane.example/file' };
const none: ReleaseSet = {
  android: null,
  windows: null,
  linux: null,
  macosArm64: null,
  macosX64: null,
};
const all: ReleaseSet = {
  android: release,
  windows: release,
  linux: release,
  macosArm64: release,
  macosX64: release,
};

// The last column lists the expected entry keys in order. A Mac visitor gets both macOS builds in
// front, because the processor type isn't known. `%#` adds the case number, since the release
// labels repeat.
test.each<[string, ReleaseSet, DesktopPlatform | undefined, string]>([
  ['all', all, 'windows', 'windows-x64 ios android macos-arm64 macos-x64 linux-x64 cli web'],
  ['all', all, 'macos', 'macos-arm64 macos-x64 ios android windows-x64 linux-x64 cli web'],
  ['no', none, 'windows', 'windows-soon ios android desktop-none cli web'],
  ['no', none, undefined, 'ios android desktop-none cli web'],
  ['one', { ...none, linux: release }, 'macos', 'macos-soon ios android linux-x64 cli web'],
])("with %s releases, lists the visitor's own system first (%#)", (_, releases, platform, keys) => {
  // With `ios` null, the `ios` key is still expected in each list: the entry stays, but without a
  // link.
  const manifest = { updatedAt: '2026-01-02', ios: null };
  const visitor = { platform, hasSession: false };
  // The translate function returns the key itself, so no language has to be loaded.
  const entries = buildDownloadEntries({ manifest, releases }, visitor, (key: string) => key);
  expect(entries.map(({ key }) => key).join(' ')).toBe(keys);
});

test('returns guides only for systems that have a release', () => {
  // `macos` comes first although the guide for Windows is defined before it, and the missing Linux
  // release removes that guide.
  const guides = buildInstallGuides({ ...all, linux: null }, 'macos');
  expect(guides.map(({ key }) => key)).toEqual(['macos', 'windows']);
});

// The iPhone's user agent contains "Mac OS X" and Android's contains "Linux", so phones must be
// told apart from desktops. ChromeOS counts as Linux.
test.each([
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64)', 'windows'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)', undefined],
  ['Mozilla/5.0 (Linux; Android 15)', undefined],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 'macos'],
  ['Mozilla/5.0 (X11; CrOS x86_64)', 'linux'],
])('for the user agent %s, detects the platform %s', (userAgent, platform) => {
  expect(detectDesktopPlatform(userAgent)).toBe(platform);
});

test('in the mini program, links to Apple only on iPhones and iPads', () => {
  const page = 'https://vorlane.example/download';
  const mac = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)';
  // The user agent stays that of a Mac, so the touch points alone decide: 5 makes it an iPad, 0 a
  // Mac.
  const choose = (testflightUrl: string, touchPoints: number) =>
    chooseMiniProgramDownloadLink(
      page,
      { updatedAt: '', ios: { testflightUrl } },
      mac,
      touchPoints,
    );
  const store = 'https://apps.apple.com/app/id1';
  const testflight = 'https://testflight.apple.com/join/a';
  expect(choose(store, 5)).toEqual({ link: store, appStore: true });
  // TestFlight is Apple's page but not the App Store, so the link is used while `appStore` stays
  // false.
  expect(choose(testflight, 5)).toEqual({ link: testflight, appStore: false });
  expect(choose(store, 0)).toEqual({ link: page, appStore: false });
});
