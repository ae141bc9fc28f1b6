/** What a browser tells of one return in a row: the page is seen, has the keyboard, and has a network. */
const sameReturnMs = 500;
const nothing = { type: '', at: -Infinity };

/** Calls back once whenever the user comes back to the page, or the network does, until the signal ends it. */
export function onFocusOrReconnect(listener: () => void, signal?: AbortSignal): void {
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
  window.addEventListener('offline', () => (told = nothing), { signal });
  document.addEventListener('visibilitychange', hear, { signal });
}
