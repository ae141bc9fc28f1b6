/** If the user hasn't touched the device for so long, the level meter needs no fast updates. */
const attentionMs = 10_000;

let touchedAt = -Infinity;

const noteTouch = () => void (touchedAt = performance.now());
for (const event of ['pointermove', 'pointerdown', 'keydown', 'wheel'])
  window.addEventListener(event, noteTouch, { passive: true, capture: true });

/** Whether the user may be watching the level meter. */
export const isWatched = (): boolean =>
  !document.hidden && performance.now() - touchedAt < attentionMs;
