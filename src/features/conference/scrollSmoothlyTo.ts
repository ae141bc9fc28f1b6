import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Scrolls to an element, without an animation if the user prefers reduced motion. */
export const scrollSmoothlyTo = (element: Element | null, block: ScrollLogicalPosition): void =>
  element?.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
