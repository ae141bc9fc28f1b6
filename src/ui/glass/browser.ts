/** Whether the browser draws url-based backdrop filters: Chromium and what is built on it. */
export function isChromiumBrowser(userAgent = globalThis.navigator?.userAgent ?? ''): boolean {
  return /Chrome|Chromium|Edg\//.test(userAgent);
}
