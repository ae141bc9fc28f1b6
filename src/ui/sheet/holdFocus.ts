const unusable = ':disabled, [hidden] *';

/**
 * Keeps the focus inside a dialog when the focused element is disabled or hidden, for example while something is being
 * saved. The dialog itself has the focus until the element can be used again.
 */
export function holdFocus(panel: HTMLElement): () => void {
  const page = panel.ownerDocument;
  let lastFocused: HTMLElement | undefined;
  const observer = new MutationObserver(() => {
    const focused = page.activeElement as HTMLElement;
    if (focused === panel) {
      if (!lastFocused || lastFocused.matches(unusable)) return;
      lastFocused.focus({ preventScroll: true });
      lastFocused = undefined;
    } else if (panel.contains(focused) && focused.matches(unusable)) {
      lastFocused = focused;
      panel.focus({ preventScroll: true });
    }
  });
  observer.observe(panel, { attributeFilter: ['disabled', 'hidden'], subtree: true });
  return () => observer.disconnect();
}
