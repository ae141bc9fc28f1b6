/** The `ref` of a block that may be wider than its place: then the keyboard reaches it, to scroll it sideways. */
export function focusWhileScrolling(block: HTMLElement | null): (() => void) | undefined {
  if (!block) return undefined;
  const observer = new ResizeObserver(() => {
    if (block.scrollWidth > block.clientWidth) block.tabIndex = 0;
    else block.removeAttribute('tabindex');
  });
  observer.observe(block);
  return () => observer.disconnect();
}
