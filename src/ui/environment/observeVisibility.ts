/** Tells whether an element can be seen, at once and with every change. Returns what ends it. */
export function observeVisibility(element: Element, tell: (isSeen: boolean) => void): () => void {
  const observer = new IntersectionObserver((entries) => tell(entries.at(-1)!.isIntersecting));
  observer.observe(element);
  return () => observer.disconnect();
}
