/*
 * Derives `mounted` and `leaving` from `active` and one state value, so that an element appears at
 * once but disappears only after a delay.
 */
import { useEffect, useState } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Keeps an element mounted until its exit transition is over. */
export function useExitTransition(
  active: boolean,
  durationMs = 180,
): { mounted: boolean; leaving: boolean } {
  const still = useReducedMotion();
  const [mounted, setMounted] = useState(active);
  if (active && !mounted) setMounted(true);
  useEffect(() => {
    if (active) return undefined;
    const leaving = setTimeout(() => setMounted(false), still ? 0 : durationMs);
    // If `active` becomes true again during the delay, this cancels the pending unmount.
    return () => clearTimeout(leaving);
  }, [active, still, durationMs]);
  return { mounted: mounted || active, leaving: mounted && !active };
}
