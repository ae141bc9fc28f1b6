import { useEffect, useState } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Keeps an element mounted until its exit transition is over. `duration` is in milliseconds. */
export function useExitTransition(
  active: boolean,
  duration = 180,
): { mounted: boolean; leaving: boolean } {
  const still = useReducedMotion();
  const [mounted, setMounted] = useState(active);
  if (active && !mounted) setMounted(true);
  useEffect(() => {
    if (active) return undefined;
    const leaving = setTimeout(() => setMounted(false), still ? 0 : duration);
    return () => clearTimeout(leaving);
  }, [active, still, duration]);
  return { mounted: mounted || active, leaving: mounted && !active };
}
