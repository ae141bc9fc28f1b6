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

/** A picture does not scroll: makes room for all that did, and gives the width that the copy has then. */
export function unfoldScrolling(copy: HTMLElement): number {
  const scrolling = [copy, ...copy.querySelectorAll<HTMLElement>('*')].filter(scrolls);
  // What lies inside may widen what holds it.
  for (const element of scrolling.toReversed()) unfold(element);
  const { left, width } = copy.getBoundingClientRect();
  const needed = scrolling
    .filter((element) => element !== copy)
    .map((element) => element.getBoundingClientRect().right - left + sidePadding);
  const wide = Math.ceil(Math.max(width, ...needed));
  copy.style.setProperty('width', `${wide}px`, 'important');
  return wide;
}
