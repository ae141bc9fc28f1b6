/**
 * Ref callback for an element right before the toolbar. Sets `data-stuck` on the toolbar while it sticks to the top.
 */
export function markStuckToolbar(sentinel: HTMLElement | null): (() => void) | undefined {
  if (!sentinel) return undefined;
  const toolbar = sentinel.nextElementSibling!;
  // Without the `root` option, the observer respects all scroll containers around the toolbar.
  const observer = new IntersectionObserver((entries) => {
    const { isIntersecting, boundingClientRect } = entries.at(-1)!;
    const isHeld = toolbar.getBoundingClientRect().top > boundingClientRect.top;
    toolbar.toggleAttribute('data-stuck', isHeld && !isIntersecting);
  });
  observer.observe(sentinel);
  return () => observer.disconnect();
}
