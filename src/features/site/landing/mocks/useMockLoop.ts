import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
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
 * Plays a scene in a frame while it can be seen, unless the visitor has paused it. Without motion it begins paused, with
 * the whole scene there. How high it is shows only once, before it begins: texts of other lengths need a scene of their
 * own.
 */
export function useMockLoop({ steps, fadeAt }: MockLoopSettings) {
  const frame = useRef<HTMLElement>(null);
  const split = useRef<HTMLDivElement>(null);
  const [paused, setPaused] = useState(prefersReducedMotion);
  const [started, setStarted] = useState(!paused);
  /** How many steps were shown; none while the whole scene stands still. */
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
  const isHeld = useEffectEvent((isRead: boolean) => paused || (view.recap && isRead));
  const follow = useRef(() => {});

  useLayoutEffect(() => {
    if (!started) return undefined;
    lockHeight();
    // oxlint-disable-next-line react/set-state-in-effect -- only the whole scene could tell its height
    restart();

    let visible = false;
    let hovered = false;
    let focused = false;
    follow.current = () => {
      if (visible && !isHeld(hovered || focused)) loop.play();
      else loop.pause();
    };
    const shown = steps.map(({ at }, index) => ({ at, run: () => setCount(index + 1) }));
    const loop = createLoop(
      [
        ...shown,
        // A pointer that rests on the frame has told nothing since it came.
        { at: shown.at(-1)!.at + 0.5, run: () => follow.current() },
        { at: fadeAt - 0.1, run: lockHeight },
        { at: fadeAt, run: () => setFaded(true) },
        { at: fadeAt + fadeOut, run: restart },
      ],
      fadeAt + fadeOut + fadeIn + rest,
    );

    const observer = new IntersectionObserver(
      (entries) => {
        visible = entries.at(-1)!.intersectionRatio >= 0.15;
        follow.current();
      },
      { threshold: 0.15 },
    );
    observer.observe(frame.current!);
    const leaving = new AbortController();
    const listen = (name: string, change: () => void) =>
      split.current!.parentElement!.addEventListener(
        name,
        () => {
          change();
          follow.current();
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
  }, [steps, fadeAt, started]);

  useEffect(() => follow.current(), [paused]);

  const togglePause = () => {
    setPaused(!paused);
    setStarted(true);
  };
  const step = count ? steps[count - 1] : undefined;
  return { frame, split, view, faded, count, step, started, paused, togglePause };
}

export type MockLoop = ReturnType<typeof useMockLoop>;
