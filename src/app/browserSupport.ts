const isAtLeast = (found: RegExpExecArray, major: number, minor = 0): boolean => {
  const [, foundMajor = 0, foundMinor = 0] = found.map(Number);
  return foundMajor > major || (foundMajor === major && foundMinor >= minor);
};

/** Whether this browser can run the client. Unknown browsers count as supported. */
export function isSupportedBrowser(userAgent = navigator.userAgent): boolean {
  if (!globalThis.CSS?.supports?.('color', 'color-mix(in oklab, red, blue)')) return false;
  if (!CSS.supports('container-type', 'inline-size')) return false;
  // All browsers on iOS use the engine of the system, so the version of the system counts.
  if (/iPhone|iPad|iPod/.test(userAgent)) {
    const system = /\bOS (\d+)[_.](\d+)/.exec(userAgent);
    return system !== null && isAtLeast(system, 16, 4);
  }
  const chromium = /\b(?:Chrome|Chromium)\/(\d+)/.exec(userAgent);
  if (chromium) return isAtLeast(chromium, 111);
  const firefox = /\bFirefox\/(\d+)/.exec(userAgent);
  if (firefox) return isAtLeast(firefox, 128);
  const safari = /\bVersion\/(\d+)\.(\d+).*\bSafari\//.exec(userAgent);
  return !safari || isAtLeast(safari, 16, 4);
}
