import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Scrolls to a part of the page, gently unless the user wants things to keep still. */
export const bringIntoView = (part: Element | null, block: ScrollLogicalPosition): void =>
  part?.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
