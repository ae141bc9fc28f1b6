/** Scrolls as far as needed to show the whole element. Can be used as a ref callback. */
export function bringIntoView(element: Element | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
