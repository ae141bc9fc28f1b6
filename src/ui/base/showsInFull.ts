/** Whether the user reads the text on the element itself: it is there, and nothing cuts it off. */
export function showsInFull(element: Element, text: string): boolean {
  const holder = [element, ...element.querySelectorAll('*')].findLast(
    ({ textContent }) => textContent === text,
  );
  if (!holder) return false;
  const words = document.createRange();
  words.selectNodeContents(holder);
  const { width } = words.getBoundingClientRect();
  for (let box = holder; ; box = box.parentElement!) {
    if (box.getBoundingClientRect().width < width) return false;
    if (box === element) return width > 0;
  }
}
