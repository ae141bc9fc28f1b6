import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Scrolls to an element, without an animation if the user prefers reduced motion. */
export const bringIntoView = (part: Element | null, block: ScrollLogicalPosition): void =>
  part?.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
