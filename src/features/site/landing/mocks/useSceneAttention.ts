import { type RefObject, useEffect, useState } from 'react';

/** The part of a scene that must be visible for the scene to play. */
const leastVisiblePart = 0.15;

/** Returns whether a scene is visible, and whether the visitor points at its stage or has the focus there. */
export function useSceneAttention(
  frame: RefObject<HTMLElement | null>,
  stage: RefObject<HTMLElement | null>,
) {
  const [isVisible, setIsVisible] = useState(false);
  const [isHovered, setIsHovered] = useState(false);
  const [isFocused, setIsFocused] = useState(false);

  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => setIsVisible(entries.at(-1)!.intersectionRatio >= leastVisiblePart),
      { threshold: leastVisiblePart },
    );
    observer.observe(frame.current!);
    return () => observer.disconnect();
  }, [frame]);

  useEffect(() => {
    const unmounted = new AbortController();
    const listen = (name: string, change: () => void) =>
      stage.current!.addEventListener(name, change, unmounted);
    listen('pointerenter', () => setIsHovered(true));
    listen('pointerleave', () => setIsHovered(false));
    listen('focusin', () => setIsFocused(true));
    listen('focusout', () => setIsFocused(false));
    return () => unmounted.abort();
  }, [stage]);

  return { isVisible, isInUse: isHovered || isFocused };
}
