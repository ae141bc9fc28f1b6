import './flash.css';

/** In milliseconds; the animation ends before. */
const flashTime = 6000;

const ends = new WeakMap<Element, number>();

/** Shows the user where they have been led. */
export function flashElement(element: HTMLElement): void {
  clearTimeout(ends.get(element));
  element.classList.remove('vl-seg-flash');
  // Only a style that was worked out without the class begins the animation anew.
  void element.offsetWidth;
  element.classList.add('vl-seg-flash');
  ends.set(
    element,
    window.setTimeout(() => element.classList.remove('vl-seg-flash'), flashTime),
  );
}
