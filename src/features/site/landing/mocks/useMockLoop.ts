import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { createLoop } from './loop.ts';
import { type MockStep, mockTimelineState } from './mockSteps.ts';

const fadeOut = 0.55;
const fadeIn = 0.35;
const rest = 0.4;

interface MockLoopSettings {
  steps: readonly MockStep[];
  /** The second at which the scene begins to fade away. */
  fadeAt: number;
}

/**
 * Plays a scene in a frame while it can be seen. Without motion, the whole scene is there from the start. How high it is
 * shows only once, before it begins: texts of other lengths need a scene of their own.
 */
export function useMockLoop({ steps, fadeAt }: MockLoopSettings) {
  const frame = useRef<HTMLElement>(null);
  const split = useRef<HTMLDivElement>(null);
  /** How many steps were shown; none while the scene stands still. */
  const [count, setCount] = useState<number>();
  const [faded, setFaded] = useState(false);
  const view = mockTimelineState(count ?? steps.length, steps);

  /** Keeps the page below still while lines and points appear. */
  const lockHeight = () => {
    const area = split.current!;
    area.style.minHeight = '';
    area.style.minHeight = `${area.getBoundingClientRect().height}px`;
  };
  const restart = () => {
    setCount(0);
    setFaded(false);
  };
  const hasRecap = useEffectEvent(() => view.recap);

  useLayoutEffect(() => {
    if (prefersReducedMotion()) return undefined;
    const element = frame.current!;
    lockHeight();
    // oxlint-disable-next-line react/set-state-in-effect -- only the whole scene could tell its height
    restart();

    let visible = false;
    let hovered = false;
    let focused = false;
    const follow = () => {
      const isRead = hasRecap() && (hovered || focused);
      if (visible && !isRead) loop.play();
      else loop.pause();
    };
    const shown = steps.map(({ at }, index) => ({ at, run: () => setCount(index + 1) }));
    const loop = createLoop(
      [
        ...shown,
        // A pointer that rests on the frame has told nothing since it came.
        { at: shown.at(-1)!.at + 0.5, run: follow },
        { at: fadeAt - 0.1, run: lockHeight },
        { at: fadeAt, run: () => setFaded(true) },
        { at: fadeAt + fadeOut, run: restart },
      ],
      fadeAt + fadeOut + fadeIn + rest,
    );

    const observer = new IntersectionObserver(
      (entries) => {
        visible = entries.at(-1)!.intersectionRatio >= 0.15;
        follow();
      },
      { threshold: 0.15 },
    );
    observer.observe(element);
    const leaving = new AbortController();
    const listen = (name: string, change: () => void) =>
      element.addEventListener(
        name,
        () => {
          change();
          follow();
        },
        leaving,
      );
    listen('pointerenter', () => (hovered = true));
    listen('pointerleave', () => (hovered = false));
    listen('focusin', () => (focused = true));
    listen('focusout', () => (focused = false));
    return () => {
      observer.disconnect();
      leaving.abort();
      loop.pause();
    };
  }, [steps, fadeAt]);

  return { frame, split, view, faded, count, step: count ? steps[count - 1] : undefined };
}

export type MockLoop = ReturnType<typeof useMockLoop>;
