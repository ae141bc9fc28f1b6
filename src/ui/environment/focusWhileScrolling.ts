/**
 * A `ref` callback for a block that may be wider than its container. Such a block can be focused, so that the arrow
 * keys scroll it sideways.
 */
export function focusWhileScrolling(block: HTMLElement | null): (() => void) | undefined {
  if (!block) return undefined;
  const observer = new ResizeObserver(() => {
    if (block.scrollWidth > block.clientWidth) block.tabIndex = 0;
    else block.removeAttribute('tabindex');
  });
  observer.observe(block);
  return () => observer.disconnect();
}
