/** For an element right before the toolbar: marks the toolbar while it is held at the top of what scrolls. */
export function markStuckToolbar(sentinel: HTMLElement | null): (() => void) | undefined {
  if (!sentinel) return undefined;
  const toolbar = sentinel.nextElementSibling!;
  // Without a root of its own, it heeds whatever scrolls around it, and nobody has to look for that.
  const observer = new IntersectionObserver((entries) => {
    const { isIntersecting, boundingClientRect } = entries.at(-1)!;
    const isHeld = toolbar.getBoundingClientRect().top > boundingClientRect.top;
    toolbar.toggleAttribute('data-stuck', isHeld && !isIntersecting);
  });
  observer.observe(sentinel);
  return () => observer.disconnect();
}
