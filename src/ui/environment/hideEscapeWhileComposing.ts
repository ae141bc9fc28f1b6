import { isComposing } from './isComposing.ts';

/**
 * Hides the Escape key from the page while the user composes a word with an input method. The key then cancels only the
 * word, and doesn't also close a dialog.
 */
export function hideEscapeWhileComposing(): void {
  const stopEscape = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isComposing(event)) event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', stopEscape, { capture: true });
}
