import { isComposing } from './isComposing.ts';

/** Escape first takes back the word that an input method is making: nothing on the page hears of it, or would close. */
export function keepEscapeOfWords(): void {
  const keep = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isComposing(event)) event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', keep, { capture: true });
}
