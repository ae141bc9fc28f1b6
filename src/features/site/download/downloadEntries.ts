/*
 * Builds the list of ways to get the application from the loaded downloads and what is known about
 * the visitor. The phone and desktop entries pass through `currentFirst`, which keeps the order
 * within each group; the command line and web entries are added afterwards, so they stay last. An
 * entry without a release is kept for phones, but for desktop systems it is replaced by a
 * placeholder only where needed. Nothing is fetched here.
 */
import type { DesktopPlatform } from '#hosts/visitorDevice.ts';
import type { Translate } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  AppleIcon,
  GlobeIcon,
  LaptopIcon,
  MonitorIcon,
  SmartphoneIcon,
  TerminalIcon,
} from '#ui/icons/icons.ts';
import { currentFirst } from './currentFirst.ts';
import type { DownloadEntry } from './downloadEntry.ts';
import type { DownloadManifest } from './downloadManifest.ts';
import type { LatestRelease, ReleaseSet } from './latestReleases.ts';

/** Returns an entry for each released build. If the visitor's own system has no build yet, its entry says so. */
function buildDesktopEntries(
  releases: ReleaseSet,
  visitor: DesktopPlatform | undefined,
  t: Translate,
): DownloadEntry[] {
  // The order of the rows is the order of display among builds that are equally relevant to the
  // visitor.
  const builds = [
    ['macos-arm64', 'macos', releases.macosArm64, t('download.macArch.arm64')],
    ['macos-x64', 'macos', releases.macosX64, t('download.macArch.x64')],
    ['windows-x64', 'windows', releases.windows, undefined],
    ['linux-x64', 'linux', releases.linux, 'x64'],
  ] as const;
  const entries: DownloadEntry[] = [];
  for (const [key, platform, release, chip] of builds) {
    if (!release) continue;
    // Without a chip, `filter(Boolean)` also avoids a stray separator: Windows gets `v2.0`, Linux
    // gets `x64 · v2.0`. If `visitor` is undefined, no entry is current.
    entries.push({
      key,
      icon: LaptopIcon,
      name: t(`download.platform.${platform}`),
      meta: [chip, `v${release.version}`].filter(Boolean).join(' · '),
      url: release.url,
      cta: t('download.cta'),
      current: platform === visitor,
    });
  }

  // Shared by both placeholders. It has no `url`, which is what marks an entry as not yet
  // available.
  const awaited = { icon: MonitorIcon, cta: t('download.soon') };
  // Keeps a desktop entry in the list even if nothing is released and the visitor's system is
  // unknown.
  if (entries.length === 0)
    entries.push({ ...awaited, key: 'desktop-none', name: t('download.platform.desktop') });
  // The check for `visitor` comes first because an unknown system has no name to show. For a Mac
  // visitor and only a Linux release, this puts `macos-soon` before `linux-x64`.
  if (visitor && !entries.some(({ current }) => current)) {
    const name = t(`download.platform.${visitor}`);
    entries.unshift({ ...awaited, key: `${visitor}-soon`, name, current: true });
  }
  return entries;
}

/**
 * Vite fills this in at build time, so the commands below are fixed for each build, and the
 * variable must be set then.
 */
const site = import.meta.env.VITE_VORLANE_SITE;

/**
 * `-f` makes curl fail on an HTTP error, so that an error page isn't piped into the shell; `-L`
 * follows redirects.
 */
const cliInstallCommands = {
  unix: `curl -fsSL ${site}/install.sh | sh`,
  powershell: `irm ${site}/install.ps1 | iex`,
};

/**
 * While `ios` is null, the URL and hint are undefined and the button says so. `current` is never
 * set, so this entry comes after those for the visitor's desktop system.
 */
const iosEntry = (ios: DownloadManifest['ios'], t: Translate): DownloadEntry => ({
  key: 'ios',
  icon: AppleIcon,
  name: t('download.platform.ios'),
  url: ios?.testflightUrl,
  external: true,
  cta: t(ios ? 'download.iosCta' : 'download.soon'),
  hint: ios ? t('download.iosHint') : undefined,
});

const androidEntry = (release: LatestRelease | null, t: Translate): DownloadEntry => ({
  key: 'android',
  icon: SmartphoneIcon,
  name: t('download.platform.android'),
  url: release?.url,
  cta: t(release ? 'download.cta' : 'download.soon'),
  meta: release ? `v${release.version}` : undefined,
});

/**
 * Any system other than Windows, including an unknown one, gets the command for a Unix shell. The
 * hint and the command must switch together.
 */
const cliEntry = (onWindows: boolean, t: Translate): DownloadEntry => ({
  key: 'cli',
  icon: TerminalIcon,
  name: t('download.platform.cli'),
  hint: t(onWindows ? 'download.cliHintPowershell' : 'download.cliHintTerminal'),
  copy: cliInstallCommands[onWindows ? 'powershell' : 'unix'],
  cta: t('download.cliCta'),
});

/**
 * Uses `to` rather than `url`, because the target is a page of this application. Visitors without
 * a session go to the sign-in page.
 */
const webEntry = (hasSession: boolean, t: Translate): DownloadEntry => ({
  key: 'web',
  icon: GlobeIcon,
  name: t('download.platform.web'),
  hint: t('download.webHint'),
  to: hasSession ? appRoutes.home : appRoutes.login,
  cta: t('download.webCta'),
});

export interface Downloads {
  manifest: DownloadManifest;
  releases: ReleaseSet;
}

/**
 * `platform` is undefined if no desktop system was detected, as on phones.
 */
interface Visitor {
  platform: DesktopPlatform | undefined;
  hasSession: boolean;
}

/** Returns all ways to get the application, those for the visitor's own system first. */
export const buildDownloadEntries = (
  { manifest, releases }: Downloads,
  { platform, hasSession }: Visitor,
  t: Translate,
): DownloadEntry[] => [
  ...currentFirst([
    iosEntry(manifest.ios, t),
    androidEntry(releases.android, t),
    ...buildDesktopEntries(releases, platform, t),
  ]),
  cliEntry(platform === 'windows', t),
  webEntry(hasSession, t),
];
