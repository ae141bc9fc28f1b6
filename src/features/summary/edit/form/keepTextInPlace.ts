import { flushSync } from 'react-dom';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { scrollerAround } from '#ui/markdownEditor/keepLine.ts';

/**
 * Renders a change of the page, and then scrolls until the text in which the user is writing is where it was on the
 * screen. Browsers don't do this at the top of a page, and Safari never does.
 */
export function keepTextInPlace(change: () => void): void {
  const field = document.activeElement;
  if (!isTextInput(field)) return change();
  const { top } = field.getBoundingClientRect();
  flushSync(change);
  const moved = field.getBoundingClientRect().top - top;
  scrollerAround(field)?.scrollBy({ top: moved, behavior: 'instant' });
}
