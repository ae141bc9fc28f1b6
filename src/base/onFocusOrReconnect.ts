/**
 * When a user returns, the browser fires several events within this time: visible, focused, online. They count as one.
 */
const sameReturnMs = 500;
const nothing = { type: '', at: -Infinity };

/**
 * A window keeps the focus while its user works on another device. So the first pointer movement or key press after a
 * pause of this length counts as a return, too.
 */
const pauseMs = 60_000;
const touched = 'vorlane:touched-after-pause';
const touches = ['pointermove', 'pointerdown', 'keydown', 'wheel'];
let touchedAt: number | undefined;

function noteTouch(): void {
  const now = performance.now();
  const isReturn = now - touchedAt! >= pauseMs;
  touchedAt = now;
  if (isReturn) window.dispatchEvent(new Event(touched));
}

function watchTouches(): void {
  if (touchedAt !== undefined) return;
  touchedAt = performance.now();
  for (const type of touches)
    window.addEventListener(type, noteTouch, { capture: true, passive: true });
}

/**
 * Calls the listener when the user returns to the page, and when the network comes back. The signal removes the
 * listener.
 */
export function onFocusOrReconnect(listener: () => void, signal?: AbortSignal): void {
  watchTouches();
  let told = nothing;
  const hear = ({ type }: Event) => {
    if (type === 'visibilitychange' && document.hidden) return;
    const at = performance.now();
    if (type !== told.type && at - told.at < sameReturnMs) return;
    // A return without a network doesn't count as handled, so that the `online` event after it calls the listener
    // again.
    told = navigator.onLine ? { type, at } : nothing;
    listener();
  };
  window.addEventListener('focus', hear, { signal });
  window.addEventListener('online', hear, { signal });
  window.addEventListener(touched, hear, { signal });
  window.addEventListener('offline', () => (told = nothing), { signal });
  document.addEventListener('visibilitychange', hear, { signal });
}
