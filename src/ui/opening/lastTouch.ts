/** In milliseconds: so long after a key or a press somebody counts as in the middle of something. */
const pause = 1500;

let lastTouch = -Infinity;
/** What had the focus then. */
let touched: Element | null = null;
for (const type of ['keydown', 'pointerdown', 'click', 'input']) {
  const note = () => {
    lastTouch = performance.now();
    touched = document.activeElement;
  };
  globalThis.document?.addEventListener(type, note, { capture: true });
}

export const hasJustActed = (): boolean => performance.now() - lastTouch < pause;

export const lastTouched = (): Element | null => touched;
