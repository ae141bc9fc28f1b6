/**
 * Keeps the focus inside a dialog when the focused element is disabled, for example while something is being saved. The
 * dialog itself has the focus until the element is enabled again.
 */
export function holdFocus(panel: HTMLElement): () => void {
  const page = panel.ownerDocument;
  let disabled: HTMLElement | undefined;
  const observer = new MutationObserver(() => {
    const focused = page.activeElement as HTMLElement;
    if (focused === panel) {
      if (!disabled || disabled.matches(':disabled')) return;
      disabled.focus({ preventScroll: true });
      disabled = undefined;
    } else if (panel.contains(focused) && focused.matches(':disabled')) {
      disabled = focused;
      panel.focus({ preventScroll: true });
    }
  });
  observer.observe(panel, { attributeFilter: ['disabled'], subtree: true });
  return () => observer.disconnect();
}
