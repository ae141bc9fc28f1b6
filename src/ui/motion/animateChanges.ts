import { observeIconSwaps } from './iconSwaps.ts';
import { observeTabSlides } from './tabSlides.ts';

/** Animates all tabs and icons of the page when they change. */
export function animateChanges(): void {
  observeTabSlides();
  observeIconSwaps();
}
