import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const timing = { duration: 220, easing: 'cubic-bezier(0.2, 0, 0, 1)' };
const movingClass = 'vl-clamp-animating';

/** Returns whether a shortened text is fully shown, and a function that shows or hides the rest. */
export function useClampToggle(
  block: RefObject<HTMLElement | null>,
): [expanded: boolean, toggle: () => void] {
  const [expanded, setExpanded] = useState(false);
  const movement = useRef<Animation>(undefined);
  const collapsedHeight = useRef<number>(undefined);

  function stop(): void {
    movement.current?.cancel();
    block.current?.classList.remove(movingClass);
  }

  function move(from: number, to: number, done: () => void): void {
    block.current!.classList.add(movingClass);
    const height = [from, to].map((pixels) => `${pixels}px`);
    // The animation keeps its last height until the text is shortened again. Otherwise, the whole text would appear
    // briefly.
    const animation = block.current!.animate({ height }, { ...timing, fill: 'forwards' });
    animation.onfinish = done;
    movement.current = animation;
  }

  function expand(): void {
    const from = block.current!.offsetHeight;
    collapsedHeight.current = from;
    flushSync(() => setExpanded(true));
    move(from, block.current!.scrollHeight, stop);
  }

  function collapse(to: number): void {
    move(block.current!.offsetHeight, to, () => {
      flushSync(() => setExpanded(false));
      stop();
    });
  }

  function toggle(): void {
    stop();
    const to = collapsedHeight.current;
    if (prefersReducedMotion()) setExpanded(!expanded);
    else if (!expanded) expand();
    else if (to === undefined) setExpanded(false);
    else collapse(to);
  }
  return [expanded, toggle];
}
