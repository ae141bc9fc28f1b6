/** Whether the browser supports SVG filters in `backdrop-filter`. Only Chromium and browsers based on it do. */
export function isChromiumBrowser(userAgent = globalThis.navigator?.userAgent ?? ''): boolean {
  return /Chrome|Chromium|Edg\//.test(userAgent);
}
