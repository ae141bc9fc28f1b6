/*
 * Selects and orders the install guides for the download page. A fixed table holds the text keys;
 * `buildInstallGuides` keeps the systems that have a release, marks the visitor's own and moves it
 * to the front. Texts stay untranslated keys, so the component that shows them does the
 * translation.
 */
import type { DesktopPlatform } from '#hosts/visitorDevice.ts';
import type { TextKey } from '#i18n/keys.ts';
import { currentFirst } from './currentFirst.ts';
import type { ReleaseSet } from './latestReleases.ts';

export interface InstallGuide {
  key: DesktopPlatform;
  titleKey: TextKey;
  introKey?: TextKey;
  stepKeys: readonly TextKey[];
  /** Whether the guide is for the visitor's own system. */
  current: boolean;
}

/**
 * The order here is the order of display after the visitor's own system: a Linux visitor sees
 * Linux, Windows, macOS if all are released.
 */
const guides: readonly Omit<InstallGuide, 'current'>[] = [
  {
    key: 'windows',
    titleKey: 'download.platform.windows',
    introKey: 'download.install.windowsIntro',
    stepKeys: [
      'download.install.windowsEdge',
      'download.install.windowsChrome',
      'download.install.windowsSmartScreen',
    ],
  },
  {
    key: 'macos',
    titleKey: 'download.platform.macos',
    stepKeys: ['download.install.macosOpen', 'download.install.macosGatekeeper'],
  },
  {
    key: 'linux',
    titleKey: 'download.platform.linux',
    introKey: 'download.install.linuxIntro',
    stepKeys: ['download.install.linuxAppImage', 'download.install.linuxExecutable'],
  },
];

/**
 * Returns installation guides for the desktop systems that have a release. They explain how to get past security
 * warnings.
 */
export function buildInstallGuides(
  releases: ReleaseSet,
  visitor: DesktopPlatform | undefined,
): InstallGuide[] {
  // Its keys must match the `key` values of the guides, which look up their release here. Either
  // macOS build is enough, as both share one guide.
  const released = {
    windows: releases.windows,
    macos: releases.macosArm64 ?? releases.macosX64,
    linux: releases.linux,
  };
  // The spread makes a new object for each guide, so the shared table stays unchanged between
  // calls.
  return currentFirst(
    guides
      .filter(({ key }) => released[key])
      .map((guide) => ({ ...guide, current: guide.key === visitor })),
  );
}
