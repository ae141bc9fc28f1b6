/** How long the user counts as busy after a key or pointer press. */
const pauseMs = 1500;

let lastTouch = -Infinity;
/** The element that had the focus at the last key or pointer press. */
let touched: Element | null = null;
/** Set while the user composes a word with an input method. The word would be lost if the focus moved. */
let isMidWord = false;
// Tab moves the focus between `keydown` and `keyup`, and a press between `pointerdown` and `click`.
for (const type of ['keydown', 'keyup', 'pointerdown', 'click', 'input', 'compositionend']) {
  const note = (event: Event) => {
    lastTouch = performance.now();
    touched = document.activeElement;
    isMidWord = 'isComposing' in event && event.isComposing === true;
  };
  globalThis.document?.addEventListener(type, note, { capture: true });
}

export const hasJustActed = (): boolean => isMidWord || performance.now() - lastTouch < pauseMs;

export const lastTouched = (): Element | null => touched;
