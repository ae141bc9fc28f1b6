/** The nearest element around that scrolls up and down; none where the page itself does. */
export function scrollParentOf(element: Element): HTMLElement | undefined {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (['auto', 'scroll', 'overlay'].includes(getComputedStyle(around).overflowY)) return around;
  }
  return undefined;
}
