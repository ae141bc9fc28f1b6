/*
 * Finds the native application around this page, its version and the site for its downloads. A
 * build for the mobile shell is decided first. Otherwise the information of the desktop host
 * counts, and only without a usable target from there is the desktop runtime asked. If a required
 * value is missing, the result is undefined rather than a partial target.
 */
import { asText } from '#base/asText.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { askDesktopRuntime, isDesktopRuntime } from '#hosts/desktop/runtime.ts';
import { getDesktopInfo, getPublicSiteOrigin } from '#hosts/facts.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { readShellVersion } from './webBundle.ts';

/** The native application in which this page runs, and the site that offers its updates. */
export interface ReleaseTarget {
  platform: string;
  currentVersion: string;
  downloadOrigin: string;
}

/**
 * The architecture matters only on a Mac: `arm64` gives `macos-arm64`, while an empty text gives
 * `macos-x64`. Callers that must tell these apart have to check for an empty architecture
 * themselves.
 */
export function releasePlatformId(platform: string, architecture = ''): string | undefined {
  switch (platform) {
    case 'win32':
    case 'windows':
      return 'windows-x64';
    case 'linux':
      return 'linux-x64';
    case 'darwin':
    case 'macos':
      return architecture.includes('arm') ? 'macos-arm64' : 'macos-x64';
    default:
      return undefined;
  }
}

function targetOfDesktopHost(): ReleaseTarget | undefined {
  const info = getDesktopInfo();
  const platform = info && releasePlatformId(info.platform, info.architecture);
  // Without this check, a Mac that reports no architecture would count as `macos-x64`. `win32` may
  // lack it, because its id is the same for each architecture.
  if (!platform || !info.appVersion || (info.platform !== 'win32' && !info.architecture))
    return undefined;
  return { platform, currentVersion: info.appVersion, downloadOrigin: getPublicSiteOrigin() };
}

async function targetOfDesktopRuntime(): Promise<ReleaseTarget | undefined> {
  const info = await askDesktopRuntime('desktop-info').catch(() => undefined);
  const platform = info && releasePlatformId(asText(info.platform), asText(info.arch));
  const currentVersion = asText(info?.version);
  const downloadOrigin = asText(info?.site_origin);
  return platform && currentVersion && downloadOrigin
    ? { platform, currentVersion, downloadOrigin }
    : undefined;
}

/** Returns undefined in a browser, where the page itself is always up to date. */
export async function currentReleaseTarget(): Promise<ReleaseTarget | undefined> {
  if (buildConfig.target === 'shell') {
    // An iPhone gets updates only from its app store.
    if (getMobilePlatform() === 'ios') return undefined;
    // The bundle can be newer than the shell that runs it, so the version of the shell comes
    // first. The version of this build is used only if the shell reports none.
    const currentVersion = (await readShellVersion()) ?? buildConfig.appVersion;
    return { platform: 'android', currentVersion, downloadOrigin: buildConfig.siteOrigin };
  }
  const target = targetOfDesktopHost();
  return target ?? (isDesktopRuntime() ? targetOfDesktopRuntime() : undefined);
}
