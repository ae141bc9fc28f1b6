import { apiBaseUrl } from '#base/buildConfig.ts';
import { parseUrl } from '#base/parseUrl.ts';
import { fromJson } from '#schema/runtime.ts';
import { GetLatestAppReleaseResponseSchema } from '#schema/vorlane/operations/v1/app_release_pb.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';

export interface LatestRelease {
  version: string;
  url: string;
}

/** The newest release for each system, or null if there is none. */
export interface ReleaseSet {
  android: LatestRelease | null;
  windows: LatestRelease | null;
  linux: LatestRelease | null;
  macosArm64: LatestRelease | null;
  macosX64: LatestRelease | null;
}

type ReleasePlatform = 'android' | 'windows-x64' | 'linux-x64' | 'macos-arm64' | 'macos-x64';

/** Thrown if the service doesn't return the newest release. */
export class ReleaseDiscoveryUnavailableError extends Error {
  override name = 'ReleaseDiscoveryUnavailableError';
  readonly kind = 'release-discovery-unavailable';
}

export function isAcceptableReleaseUrl(text: string): boolean {
  const url = parseUrl(text);
  if (url?.protocol === 'http:') return ['localhost', '127.0.0.1'].includes(url.hostname);
  return url?.protocol === 'https:';
}

/**
 * Returns the newest release, or null if there is none. Set `unknownPlatformIsAbsent` for platforms that older services
 * refuse with status 400.
 */
export async function fetchLatestRelease(
  platform: ReleasePlatform,
  signal: AbortSignal,
  { unknownPlatformIsAbsent = false } = {},
): Promise<LatestRelease | null> {
  const address = `${apiBaseUrl()}/app/releases/latest?platform=${encodeURIComponent(platform)}`;
  const fail = (message: string, cause?: unknown): never => {
    signal.throwIfAborted();
    throw new ReleaseDiscoveryUnavailableError(message, { cause });
  };
  const reply = await fetch(address, { signal }).catch((failure: unknown) =>
    fail(`无法解析 ${platform} 的中央制品版本`, failure),
  );
  if (reply.status === 404 || (reply.status === 400 && unknownPlatformIsAbsent)) return null;
  if (!reply.ok) return fail(`中央制品版本接口返回 ${reply.status}`);

  const release = await reply
    .json()
    .then((body) => fromJson(GetLatestAppReleaseResponseSchema, body, lenientReadOptions))
    .catch((failure: unknown) => fail(`中央制品版本接口返回的 ${platform} 数据无效`, failure));
  const { version, url } = release;
  if (release.platform !== platform || version === '' || !isAcceptableReleaseUrl(url))
    return fail(`中央制品版本接口返回的 ${platform} 数据不完整`);
  return { version, url };
}

/**
 * Returns the newest releases for all systems. Throws if one request fails, because a gap in the list would look as if
 * there were no release.
 */
export async function fetchLatestReleases(signal: AbortSignal): Promise<ReleaseSet> {
  const [android, windows, linux, macosArm64, macosX64] = await Promise.all([
    fetchLatestRelease('android', signal),
    fetchLatestRelease('windows-x64', signal),
    fetchLatestRelease('linux-x64', signal, { unknownPlatformIsAbsent: true }),
    fetchLatestRelease('macos-arm64', signal),
    fetchLatestRelease('macos-x64', signal),
  ]);
  return { android, windows, linux, macosArm64, macosX64 };
}
