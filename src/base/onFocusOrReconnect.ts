/** What a browser tells of one return in a row: the page is seen, has the keyboard, and has a network. */
const sameReturnMs = 500;
const nothing = { type: '', at: -Infinity };

/** A window keeps the keyboard while its user is at another device. Back here, they touch it first. */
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

/** Calls back once whenever the user comes back to the page, or the network does, until the signal ends it. */
export function onFocusOrReconnect(listener: () => void, signal?: AbortSignal): void {
  watchTouches();
  let told = nothing;
  const hear = ({ type }: Event) => {
    if (type === 'visibilitychange' && document.hidden) return;
    const at = performance.now();
    if (type !== told.type && at - told.at < sameReturnMs) return;
    // Who hears of it without a network must hear of that, too.
    told = navigator.onLine ? { type, at } : nothing;
    listener();
  };
  window.addEventListener('focus', hear, { signal });
  window.addEventListener('online', hear, { signal });
  window.addEventListener(touched, hear, { signal });
  window.addEventListener('offline', () => (told = nothing), { signal });
  document.addEventListener('visibilitychange', hear, { signal });
}
