/**
 * Returns a function that runs the action in the next frame. Several calls before that frame run the action only once.
 */
export function oncePerFrame(action: () => void): { (): void; cancel(): void } {
  let frame = 0;
  const cancel = () => cancelAnimationFrame(frame);
  const ask = () => {
    cancel();
    frame = requestAnimationFrame(action);
  };
  return Object.assign(ask, { cancel });
}

const withAncestors = (element: Element | null): Element[] =>
  element ? [element, ...withAncestors(element.parentElement)] : [];

/**
 * Calls `changed` when the size of the window, of an element or of one of its ancestors changes. Returns a function
 * that stops this.
 */
export function onSizeChange(elements: Element[], changed: () => void): () => void {
  const observer = new ResizeObserver(changed);
  for (const element of elements.flatMap(withAncestors)) observer.observe(element);
  window.addEventListener('resize', changed);
  return () => {
    observer.disconnect();
    window.removeEventListener('resize', changed);
  };
}
