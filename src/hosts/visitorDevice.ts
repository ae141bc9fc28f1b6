export type DesktopPlatform = 'windows' | 'macos' | 'linux';

/** In the order in which they are tried: a phone also names the system that its own descends from. */
const platforms: readonly [pattern: RegExp, platform: DesktopPlatform | undefined][] = [
  [/windows|win32|win64/i, 'windows'],
  [/iphone|ipad|ipod|android/i, undefined],
  [/macintosh|mac os x/i, 'macos'],
  [/linux|x11/i, 'linux'],
];

/** The desktop system that a browser names, or nothing for phones and whatever else there is. */
export const detectDesktopPlatform = (userAgent: string): DesktopPlatform | undefined =>
  platforms.find(([pattern]) => pattern.test(userAgent))?.[1];

export const isMobileUserAgent = (userAgent: string): boolean =>
  /android|iphone|ipad|ipod|harmonyos|mobile/i.test(userAgent);

/** An iPad passes for a Mac, but no Mac has more than one point of touch. */
export const isAppleMobileDevice = (userAgent: string, touchPoints = 0): boolean =>
  /iphone|ipad|ipod/i.test(userAgent) || (/macintosh/i.test(userAgent) && touchPoints > 1);
