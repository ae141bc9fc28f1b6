import './flash.css';

/** The animation ends before. */
const flashTimeMs = 6000;

const ends = new WeakMap<Element, number>();

/** Shows the user where they have been led. */
export function flashElement(element: HTMLElement): void {
  clearTimeout(ends.get(element));
  end(element);
  // Only a style that was worked out without the class begins the animation anew.
  void element.offsetWidth;
  element.classList.add('vl-seg-flash');
  // A component that is drawn meanwhile sets its classes anew, but leaves this alone.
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
