/** Returns the nearest ancestor that scrolls vertically, or undefined if the page itself scrolls. */
export function scrollParentOf(element: Element): HTMLElement | undefined {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (['auto', 'scroll', 'overlay'].includes(getComputedStyle(around).overflowY)) return around;
  }
  return undefined;
}
