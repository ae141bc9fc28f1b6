/** Whether the element shows the whole text, without any part being cut off or hidden by a font size of 0. */
export function showsInFull(element: Element, text: string): boolean {
  const holder = [element, ...element.querySelectorAll('*')].findLast(
    ({ textContent }) => textContent === text,
  );
  if (!holder || getComputedStyle(holder).fontSize === '0px') return false;
  const words = document.createRange();
  words.selectNodeContents(holder);
  const { width } = words.getBoundingClientRect();
  const lastLine = [...words.getClientRects()].at(-1);
  if (!lastLine) return false;
  const middle = lastLine.top + lastLine.height / 2;
  for (let box: Element | null = holder; box; box = box.parentElement) {
    if (getComputedStyle(box).overflow === 'visible') continue;
    const edges = box.getBoundingClientRect();
    if (edges.width < width || edges.bottom < middle) return false;
  }
  return width > 0;
}
