/** Calls `tell` at once and whenever the element becomes visible or hidden. Returns a function that ends this. */
export function observeVisibility(element: Element, tell: (isSeen: boolean) => void): () => void {
  const observer = new IntersectionObserver((entries) => tell(entries.at(-1)!.isIntersecting));
  observer.observe(element);
  return () => observer.disconnect();
}

/**
 * Calls `tell` once the element has been visible for `durationMs` without a break. Returns a function that cancels
 * this.
 */
export function whenSeenFor(durationMs: number, element: Element, tell: () => void): () => void {
  let timer: number | undefined;
  const stop = observeVisibility(element, (isSeen) => {
    window.clearTimeout(timer);
    timer = isSeen ? window.setTimeout(tell, durationMs) : undefined;
  });
  return () => {
    window.clearTimeout(timer);
    stop();
  };
}
