import { useMediaQuery } from './mediaQuery.ts';

const reducedMotionQuery = '(prefers-reduced-motion: reduce)';

/** Whether the user prefers reduced motion, for code outside components. */
export function prefersReducedMotion(): boolean {
  return window.matchMedia(reducedMotionQuery).matches;
}

/** Whether the user prefers reduced motion. The component renders again when the setting changes. */
export function useReducedMotion(): boolean {
  return useMediaQuery(reducedMotionQuery);
}
