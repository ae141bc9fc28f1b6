import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { onTestFinished } from 'vitest';

let drawn: { place: HTMLElement; root: Root } | undefined;

/** Removes what `renderElement` has rendered, before the test ends. */
export function undraw(): void {
  drawn?.root.unmount();
  drawn?.place.remove();
  drawn = undefined;
}

/**
 * Renders an element into the page of a browser test, in place of the one before. The element is removed after the
 * test.
 */
export function renderElement(element: ReactNode): HTMLElement {
  if (!drawn) {
    const place = document.body.appendChild(document.createElement('div'));
    drawn = { place, root: createRoot(place) };
    onTestFinished(undraw);
  }
  const { place, root } = drawn;
  flushSync(() => root.render(element));
  return place;
}
