/** An action that runs once in the next frame, however often it is asked for until then. */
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

/** Calls back when the window, one of the elements or anything around them changes its size. Returns what stops it. */
export function onSizeChange(elements: Element[], changed: () => void): () => void {
  const observer = new ResizeObserver(changed);
  for (const element of elements.flatMap(withAncestors)) observer.observe(element);
  window.addEventListener('resize', changed);
  return () => {
    observer.disconnect();
    window.removeEventListener('resize', changed);
  };
}
