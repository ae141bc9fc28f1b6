import { scrollParentOf } from '#ui/list/scrollParentOf.ts';

/** For an element right before the toolbar: marks the toolbar while it is held at the top of what scrolls. */
export function markStuckToolbar(sentinel: HTMLElement | null): (() => void) | undefined {
  if (!sentinel) return undefined;
  const root = scrollParentOf(sentinel);
  const observer = new IntersectionObserver(
    () => {
      const top = root?.getBoundingClientRect().top ?? 0;
      const isStuck = sentinel.getBoundingClientRect().top < top;
      sentinel.nextElementSibling?.toggleAttribute('data-stuck', isStuck);
    },
    { root, threshold: [0, 1] },
  );
  observer.observe(sentinel);
  return () => observer.disconnect();
}
