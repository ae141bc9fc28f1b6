import { useEffect, useEffectEvent, useState } from 'react';
import { followHorizontalSwipes, type SwipeDirection } from './horizontalSwipe.ts';

/** Calls `onSwipe` for horizontal swipes over an element. Returns the `ref` callback for this element. */
export function useHorizontalSwipe(
  enabled: boolean,
  onSwipe: (direction: SwipeDirection) => void,
): (surface: HTMLElement | null) => void {
  const [surface, bind] = useState<HTMLElement | null>(null);
  const report = useEffectEvent(onSwipe);
  useEffect(() => {
    if (!enabled || !surface) return undefined;
    return followHorizontalSwipes(surface, (direction) => report(direction));
  }, [enabled, surface]);
  return bind;
}
