/** How long the user counts as busy after a key or pointer press. */
const pauseMs = 1500;

let lastTouch = -Infinity;
/** The element that had the focus after the last key or pointer press. */
let touched: Element | null = null;
/** Set while the user composes a word with an input method. The word would be lost if the focus moved. */
let isMidWord = false;
for (const type of ['keydown', 'pointerdown', 'click', 'input', 'compositionend']) {
  const noteTouch = (event: Event) => {
    lastTouch = performance.now();
    // The press may move the focus, for example into a field that it opens.
    setTimeout(() => (touched = document.activeElement));
    isMidWord = 'isComposing' in event && event.isComposing === true;
  };
  globalThis.document?.addEventListener(type, noteTouch, { capture: true });
}

export const hasJustActed = (): boolean => isMidWord || performance.now() - lastTouch < pauseMs;

export const lastTouched = (): Element | null => touched;
