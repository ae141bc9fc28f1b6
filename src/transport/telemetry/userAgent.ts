export type DeviceClass = 'phone' | 'tablet' | 'desktop';

/** Trims a text and keeps at most so many characters of it. */
export const clipText = (text: string | undefined, length: number): string =>
  (text ?? '').trim().slice(0, length);

/** In the order in which they are tried: an iPhone also claims to be "like Mac OS X". */
const systems: readonly [name: string, version: RegExp][] = [
  ['android', /Android\s+([\d.]+)/i],
  ['windows', /Windows NT\s+([\d.]+)/i],
  ['ios', /(?:CPU OS|iPhone OS)\s+([\d_]+)/i],
  ['macos', /Mac OS X\s+([\d_]+)/i],
];

/** The operating system that a browser names. `platformHint` is what the browser says about its platform. */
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

/** `isMobile` is the browser's own hint, where it gives one. */
export function deviceClassFromUserAgent(userAgent: string, isMobile?: boolean): DeviceClass {
  const isAndroid = /android/i.test(userAgent);
  const saysMobile = /mobile/i.test(userAgent);
  if (/ipad|tablet|nexus (?:7|9|10)/i.test(userAgent)) return 'tablet';
  if (isAndroid && !isMobile && !saysMobile) return 'tablet';
  return isMobile || saysMobile || isAndroid || /iphone/i.test(userAgent) ? 'phone' : 'desktop';
}

/** The model of an Android device, or the empty text. */
export function androidDeviceModel(userAgent: string): string {
  const model = /Android[^;]*;\s*(?:[a-z]{2}(?:-[a-z]{2})?;\s*)?([^;)]+?)(?:\s+Build\/|;|\))/i.exec(
    userAgent,
  );
  return clipText(model?.[1], 96);
}
