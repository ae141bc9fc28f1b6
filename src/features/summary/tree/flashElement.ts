import './flash.css';
import { focusOn } from '#ui/environment/focusOn.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';

/** Longer than the animation. */
const flashTimeMs = 6000;

const ends = new WeakMap<Element, number>();

/**
 * Focuses the heading of an element, or the element itself, so that screen readers continue there. If the Tab key can't
 * reach it, it gets no visible outline.
 */
function continueReadingAt(element: HTMLElement): void {
  if (isTextInput(document.activeElement)) return;
  const start = element.querySelector('h2') ?? element;
  if (start.tabIndex < 0) start.style.outline = 'none';
  focusOn(start);
}

/** Focuses an element to which the page has scrolled, and highlights it for a few seconds. */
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
  continueReadingAt(element);
}

function end(element: HTMLElement): void {
  element.classList.remove('vl-seg-flash');
  delete element.dataset.segFlash;
}
