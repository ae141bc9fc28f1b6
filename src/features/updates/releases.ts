import { isSecureAddress } from '#base/secureAddress.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { getLatestRelease } from './latestRelease.ts';
import { currentReleaseTarget, type ReleaseTarget } from './releaseTarget.ts';
import { isNewerVersion } from './version.ts';

export interface AppRelease extends ReleaseTarget {
  version: string;
  url: string;
}

export type ReleaseCheckResult =
  | { status: 'available'; release: AppRelease }
  | { status: 'current' | 'unsupported' | 'error' };

/**
 * Returns the address where the user gets a release. On a Mac, this is the download page, which explains the
 * installation.
 */
export function releaseDownloadUrl({ platform, url, downloadOrigin }: AppRelease): string {
  if (platform.startsWith('macos-')) return `${downloadOrigin}/download`;
  return url.startsWith('/') ? downloadOrigin + url : url;
}

export async function checkLatestRelease(): Promise<ReleaseCheckResult> {
  try {
    const target = await currentReleaseTarget();
    if (!target) return { status: 'unsupported' };
    const { version, url } = await getLatestRelease(target.platform);
    const release = { ...target, version, url };
    // The user will install the file from this address, so the connection must be secure.
    if (!version || !url || !isSecureAddress(releaseDownloadUrl(release)))
      return { status: 'error' };
    return isNewerVersion(version, target.currentVersion)
      ? { status: 'available', release }
      : { status: 'current' };
  } catch {
    return { status: 'error' };
  }
}

export const checkLatestReleaseOnce = singleFlight(checkLatestRelease);
