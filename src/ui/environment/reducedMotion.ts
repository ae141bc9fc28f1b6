import { useMediaQuery } from './mediaQuery.ts';

const reducedMotionQuery = '(prefers-reduced-motion: reduce)';

/** Whether the user asks for reduced motion, read once, for code outside components. */
export function prefersReducedMotion(): boolean {
  return window.matchMedia(reducedMotionQuery).matches;
}

/** Whether the user asks for reduced motion; the component follows the setting. */
export function useReducedMotion(): boolean {
  return useMediaQuery(reducedMotionQuery);
}
