/** Hears, until the signal ends it, of whatever the user does that may move the page. */
export function onUserAct(listener: () => void, signal: AbortSignal): void {
  for (const act of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
    addEventListener(act, listener, { signal, capture: true, passive: true });
}
