import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { type MockStep, mockTimelineState } from './mockSteps.ts';

const fadeOutSeconds = 0.55;
/** Time in which the empty scene fades in and waits for its first step. */
const emptySeconds = 0.75;

interface MockLoopSettings {
  steps: readonly MockStep[];
  /** The time at which the scene begins to fade out, in seconds. */
  fadeAt: number;
}

/** Fixes the height of the scene, so that the page below doesn't move while lines and points appear. */
function lockHeight(area: HTMLElement): void {
  area.style.minHeight = '';
  area.style.minHeight = `${area.getBoundingClientRect().height}px`;
}

/**
 * Plays a scene again and again while it is visible. Remount the component when its texts change, because the height is
 * measured only at the start.
 */
export function useMockLoop({ steps, fadeAt }: MockLoopSettings) {
  const frame = useRef<HTMLElement>(null);
  const split = useRef<HTMLDivElement>(null);
  const [paused, setPaused] = useState(prefersReducedMotion);
  const [started, setStarted] = useState(!paused);
  /** Number of visible steps, plus one while the scene fades out. Undefined before the scene has begun. */
  const [beat, setBeat] = useState<number>();
  const [isVisible, setIsVisible] = useState(false);
  const [hovered, setHovered] = useState(false);
  const [focused, setFocused] = useState(false);
  const count = beat && Math.min(beat, steps.length);
  const view = mockTimelineState(count ?? steps.length, steps);
  const faded = beat === steps.length + 1;
  /** Stop at the finished summary while the visitor points at it or has the focus in it. */
  const playing = started && isVisible && !paused && !(view.recap && (hovered || focused));

  useLayoutEffect(() => {
    if (!started) return;
    lockHeight(split.current!);
    // oxlint-disable-next-line react/set-state-in-effect -- only the whole scene could tell its height
    setBeat(1);
  }, [started]);
  // The width of the window may have changed, so measure the height again.
  useLayoutEffect(() => {
    if (faded) lockHeight(split.current!);
  }, [faded]);

  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => setIsVisible(entries.at(-1)!.intersectionRatio >= 0.15),
      { threshold: 0.15 },
    );
    observer.observe(frame.current!);
    const leaving = new AbortController();
    const listen = (name: string, change: () => void) =>
      split.current!.parentElement!.addEventListener(name, change, leaving);
    listen('pointerenter', () => setHovered(true));
    listen('pointerleave', () => setHovered(false));
    listen('focusin', () => setFocused(true));
    listen('focusout', () => setFocused(false));
    return () => {
      observer.disconnect();
      leaving.abort();
    };
  }, []);

  useEffect(() => {
    if (!playing || beat === undefined) return undefined;
    const times = [...steps.map(({ at }) => at), fadeAt, fadeAt + fadeOutSeconds];
    const seconds = beat === 0 ? emptySeconds : times[beat]! - times[beat - 1]!;
    const timer = setTimeout(() => setBeat((beat + 1) % times.length), seconds * 1000);
    return () => clearTimeout(timer);
  }, [playing, beat, steps, fadeAt]);

  const togglePause = () => {
    setPaused(!paused);
    setStarted(true);
  };
  const step = count ? steps[count - 1] : undefined;
  return { frame, split, view, faded, count, step, started, paused, togglePause };
}

export type MockLoop = ReturnType<typeof useMockLoop>;
