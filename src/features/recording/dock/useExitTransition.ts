import { useEffect, useState } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';

/** In milliseconds. */
const timeToLeave = 180;

/** Keeps something on the page for as long as it takes to leave. */
export function useExitTransition(active: boolean): { mounted: boolean; leaving: boolean } {
  const still = useReducedMotion();
  const [mounted, setMounted] = useState(active);
  if (active && !mounted) setMounted(true);
  useEffect(() => {
    if (active) return undefined;
    const leaving = setTimeout(() => setMounted(false), still ? 0 : timeToLeave);
    return () => clearTimeout(leaving);
  }, [active, still]);
  return { mounted: mounted || active, leaving: mounted && !active };
}
