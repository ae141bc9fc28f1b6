/** Tells whether an element can be seen, at once and with every change. Returns what ends it. */
export function observeVisibility(element: Element, tell: (isSeen: boolean) => void): () => void {
  const observer = new IntersectionObserver((entries) => tell(entries.at(-1)!.isIntersecting));
  observer.observe(element);
  return () => observer.disconnect();
}

/** Tells once an element has been in sight for so many milliseconds without a break. Returns what ends it. */
export function whenSeenFor(duration: number, element: Element, tell: () => void): () => void {
  let timer: number | undefined;
  const stop = observeVisibility(element, (isSeen) => {
    window.clearTimeout(timer);
    timer = isSeen ? window.setTimeout(tell, duration) : undefined;
  });
  return () => {
    window.clearTimeout(timer);
    stop();
  };
}
