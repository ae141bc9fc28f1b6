const sidePadding = 32;

const scrolls = (element: HTMLElement): boolean => {
  const { overflowX, overflowY } = getComputedStyle(element);
  return [overflowX, overflowY].some((overflow) => overflow === 'auto' || overflow === 'scroll');
};

function unfold(element: HTMLElement): void {
  const { style, scrollWidth, clientWidth } = element;
  const set = (property: string, value: string) => style.setProperty(property, value, 'important');
  if (scrollWidth > clientWidth) {
    const { borderLeftWidth, borderRightWidth } = getComputedStyle(element);
    const borders = parseFloat(borderLeftWidth) + parseFloat(borderRightWidth);
    set('width', `${Math.ceil(scrollWidth + borders)}px`);
    set('max-width', 'none');
    set('box-sizing', 'border-box');
  }
  set('height', 'auto');
  set('max-height', 'none');
  set('overflow', 'visible');
}

/**
 * Enlarges all scrollable elements to the size of their content, because an image can't scroll. Returns the new width
 * of the copy.
 */
export function unfoldScrolling(copy: HTMLElement): number {
  const scrolling = [copy, ...copy.querySelectorAll<HTMLElement>('*')].filter(scrolls);
  // Begin with the inner elements, because they may enlarge the elements around them.
  for (const element of scrolling.toReversed()) unfold(element);
  const { left, width } = copy.getBoundingClientRect();
  const needed = scrolling
    .filter((element) => element !== copy)
    .map((element) => element.getBoundingClientRect().right - left + sidePadding);
  const wide = Math.ceil(Math.max(width, ...needed));
  copy.style.setProperty('width', `${wide}px`, 'important');
  return wide;
}
