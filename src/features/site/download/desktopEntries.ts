/*
 * Turns the set of desktop releases into entries for display: builds without a release are
 * dropped, and placeholders without a URL fill the gaps that matter to the visitor.
 */
import type { Translate } from '#texts/texts.ts';
import { LaptopIcon, MonitorIcon } from '#ui/icons/icons.ts';
import type { DownloadEntry } from './downloadEntry.ts';
import type { ReleaseSet } from './latestReleases.ts';
import type { DesktopPlatform } from '#hosts/visitorDevice.ts';

/** The released builds, and a word for a visitor whose own system has none. */
export function buildDesktopEntries(
  releases: ReleaseSet,
  visitor: DesktopPlatform | undefined,
  t: Translate,
): DownloadEntry[] {
  // Each row holds the entry key, the platform for name and match, the release, and an optional
  // chip. Both macOS rows share a platform, so only the chip tells their entries apart.
  const builds = [
    ['macos-arm64', 'macos', releases.macosArm64, t('download.macArch.arm64')],
    ['macos-x64', 'macos', releases.macosX64, t('download.macArch.x64')],
    ['windows-x64', 'windows', releases.windows, undefined],
    ['linux-x64', 'linux', releases.linux, 'x64'],
  ] as const;
  const entries: DownloadEntry[] = [];
  for (const [key, platform, release, chip] of builds) {
    if (!release) continue;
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

  const awaited = { icon: MonitorIcon, cta: t('download.soon') };
  if (entries.length === 0)
    entries.push({ ...awaited, key: 'desktop-none', name: t('download.platform.desktop') });
  // This runs after the general placeholder was added, which isn't marked as current. With no
  // releases and a Windows visitor, the result is therefore `windows-soon`, then `desktop-none`.
  if (visitor && !entries.some(({ current }) => current)) {
    const name = t(`download.platform.${visitor}`);
    entries.unshift({ ...awaited, key: `${visitor}-soon`, name, current: true });
  }
  return entries;
}
