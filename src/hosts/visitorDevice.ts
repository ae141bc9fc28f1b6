export type DesktopPlatform = 'windows' | 'macos' | 'linux';

/**
 * Patterns in the order in which they are tried. Phones come before macOS and Linux, because their user agents also
 * contain "Mac OS X" or "Linux".
 */
const platforms: readonly [pattern: RegExp, platform: DesktopPlatform | undefined][] = [
  [/windows|win32|win64/i, 'windows'],
  [/iphone|ipad|ipod|android/i, undefined],
  [/macintosh|mac os x/i, 'macos'],
  [/linux|x11/i, 'linux'],
];

/** Returns the desktop system that a browser names, or undefined for phones and unknown systems. */
export const detectDesktopPlatform = (userAgent: string): DesktopPlatform | undefined =>
  platforms.find(([pattern]) => pattern.test(userAgent))?.[1];

export const isMobileUserAgent = (userAgent: string): boolean =>
  /android|iphone|ipad|ipod|harmonyos|mobile/i.test(userAgent);

/** Whether this is an iPhone or iPad. An iPad may name itself a Mac, but no Mac has more than one touch point. */
export const isAppleMobileDevice = (userAgent: string, touchPoints = 0): boolean =>
  /iphone|ipad|ipod/i.test(userAgent) || (/macintosh/i.test(userAgent) && touchPoints > 1);
