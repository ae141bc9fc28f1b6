import { isComposing } from './isComposing.ts';

/**
 * Hides the Escape key from the page while the user composes a word with an input method. There the key cancels the
 * word, and must not close a dialog as well.
 */
export function hideEscapeWhileComposing(): void {
  const keep = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isComposing(event)) event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', keep, { capture: true });
}
