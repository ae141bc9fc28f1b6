export type DeviceClass = 'phone' | 'tablet' | 'desktop';

/** Trims a text, and shortens it to `length` characters. */
export const clipText = (text: string | undefined, length: number): string =>
  (text ?? '').trim().slice(0, length);

/**
 * Patterns in the order in which they are tried. iOS comes before macOS, because the user agent of an iPhone also
 * contains "Mac OS X".
 */
const systems: readonly [name: string, version: RegExp][] = [
  ['android', /Android\s+([\d.]+)/i],
  ['windows', /Windows NT\s+([\d.]+)/i],
  ['ios', /(?:CPU OS|iPhone OS)\s+([\d_]+)/i],
  ['macos', /Mac OS X\s+([\d_]+)/i],
];

/** Returns the operating system that a browser names. `platformHint` is the browser's own name for its platform. */
export function parseUserAgentOs(
  userAgent: string,
  platformHint: string,
): { name: string; version: string } {
  for (const [name, pattern] of systems) {
    const version = pattern.exec(userAgent)?.[1];
    if (version) return { name, version: version.replaceAll('_', '.') };
  }
  const isLinux = /linux/i.test(platformHint) || /linux/i.test(userAgent);
  return { name: isLinux ? 'linux' : clipText(platformHint.toLowerCase(), 32), version: '' };
}

/** Returns the class of the device. `isMobile` is the browser's own hint, if it has one. */
export function deviceClassFromUserAgent(userAgent: string, isMobile?: boolean): DeviceClass {
  const isAndroid = /android/i.test(userAgent);
  const saysMobile = /mobile/i.test(userAgent);
  if (/ipad|tablet|nexus (?:7|9|10)/i.test(userAgent)) return 'tablet';
  if (isAndroid && !isMobile && !saysMobile) return 'tablet';
  return isMobile || saysMobile || isAndroid || /iphone/i.test(userAgent) ? 'phone' : 'desktop';
}

/** Returns the model of an Android device, or an empty text. */
export function androidDeviceModel(userAgent: string): string {
  const model = /Android[^;]*;\s*(?:[a-z]{2}(?:-[a-z]{2})?;\s*)?([^;)]+?)(?:\s+Build\/|;|\))/i.exec(
    userAgent,
  );
  return clipText(model?.[1], 96);
}
