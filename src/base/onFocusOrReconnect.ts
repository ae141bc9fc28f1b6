/**
 * Events that follow each other within this time count as one return of the user. Browsers fire several:
 * `visibilitychange`, `focus` and `online`.
 */
const sameReturnMs = 500;
const nothing = { type: '', at: -Infinity };

/**
 * The first pointer movement or key press after a pause of this length counts as a return of the user, too. A window
 * keeps the focus while its user works on another device.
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
export function onFocusOrReconnect(
  listener: (cause: 'user' | 'network') => void,
  signal?: AbortSignal,
): void {
  watchTouches();
  let lastReported = nothing;
  const hear = ({ type }: Event) => {
    if (type === 'visibilitychange' && document.hidden) return;
    const at = performance.now();
    // Events right after `online` call the listener again, because nobody may have been at the page before.
    const isSameReturn = lastReported.type !== 'online' && type !== lastReported.type;
    if (isSameReturn && at - lastReported.at < sameReturnMs) return;
    // If the user returns without a network, forget the event, so that the `online` event calls the listener again.
    lastReported = navigator.onLine ? { type, at } : nothing;
    listener(type === 'online' ? 'network' : 'user');
  };
  window.addEventListener('focus', hear, { signal });
  window.addEventListener('online', hear, { signal });
  window.addEventListener(touched, hear, { signal });
  window.addEventListener('offline', () => (lastReported = nothing), { signal });
  document.addEventListener('visibilitychange', hear, { signal });
}
