import './flash.css';

/** Longer than the animation. */
const flashTimeMs = 6000;

const ends = new WeakMap<Element, number>();

/** Highlights an element for a few seconds, for example after the page has scrolled to it. */
export function flashElement(element: HTMLElement): void {
  clearTimeout(ends.get(element));
  end(element);
  // Reading the width forces a layout without the class. Otherwise the animation would not start again.
  void element.offsetWidth;
  element.classList.add('vl-seg-flash');
  // If React renders the element, it resets the class, but not this attribute.
  element.dataset.segFlash = '';
  ends.set(
    element,
    window.setTimeout(() => end(element), flashTimeMs),
  );
}

function end(element: HTMLElement): void {
  element.classList.remove('vl-seg-flash');
  delete element.dataset.segFlash;
}
