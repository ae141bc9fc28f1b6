/** So long after a key or a press somebody counts as in the middle of something. */
const pauseMs = 1500;

let lastTouch = -Infinity;
/** What had the focus then. */
let touched: Element | null = null;
/** Whoever writes with an input method may take long to choose among its words, and would lose them with the focus. */
let isMidWord = false;
for (const type of ['keydown', 'pointerdown', 'click', 'input', 'compositionend']) {
  const note = (event: Event) => {
    lastTouch = performance.now();
    touched = document.activeElement;
    isMidWord = 'isComposing' in event && event.isComposing === true;
  };
  globalThis.document?.addEventListener(type, note, { capture: true });
}

export const hasJustActed = (): boolean => isMidWord || performance.now() - lastTouch < pauseMs;

export const lastTouched = (): Element | null => touched;
