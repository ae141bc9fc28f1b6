/** Calls back whenever the user comes back to the page, until the signal ends it. */
export function onReturn(listener: () => void, signal: AbortSignal): void {
  window.addEventListener('focus', () => listener(), { signal });
  document.addEventListener('visibilitychange', () => document.hidden || listener(), { signal });
}
