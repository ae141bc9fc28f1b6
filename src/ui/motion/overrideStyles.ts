/** Sets inline styles temporarily. Returns a function that restores the previous styles. */
export function overrideStyles(element: HTMLElement, styles: Record<string, string>): () => void {
  const earlier = Object.keys(styles).map(
    (name) => [name, element.style.getPropertyValue(name)] as const,
  );
  for (const [name, value] of Object.entries(styles)) element.style.setProperty(name, value);
  return () => {
    for (const [name, value] of earlier) element.style.setProperty(name, value);
  };
}
