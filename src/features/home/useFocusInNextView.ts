import { useOnChange } from '#ui/environment/useOnChange.ts';

/**
 * Moves the focus to the page's main area when the view that had the focus is replaced. Otherwise, keyboard users would
 * start at the top of the document again.
 */
export function useFocusInNextView(view: string): void {
  useOnChange(view, () => {
    if (document.activeElement !== document.body) return;
    document.getElementById('vl-main')?.focus({ preventScroll: true });
  });
}
