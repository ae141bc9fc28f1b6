/** Calls the listener whenever the user does something that may scroll the page, until the signal is aborted. */
export function onUserAct(listener: () => void, signal: AbortSignal): void {
  for (const act of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
    addEventListener(act, listener, { signal, capture: true, passive: true });
}
