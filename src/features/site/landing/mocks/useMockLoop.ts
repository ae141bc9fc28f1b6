import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { type MockStep, mockTimelineState } from './mockSteps.ts';
import { useSceneAttention } from './useSceneAttention.ts';

const fadeOutSeconds = 0.55;
/** Time in which the empty scene fades in and waits for its first step. */
const emptySeconds = 0.75;

interface MockScene {
  steps: readonly MockStep[];
  /** The time at which the scene begins to fade out, in seconds. */
  fadeAt: number;
}

/** Fixes the height of the scene, so that the page below doesn't move while lines and points appear. */
function lockHeight(area: HTMLElement): void {
  area.style.minHeight = '';
  area.style.minHeight = `${area.getBoundingClientRect().height}px`;
}

/** Returns how long the scene stays as it is after `beat` steps. It fades out in the beat after its last step. */
function secondsOfBeat(beat: number, { steps, fadeAt }: MockScene): number {
  if (beat === 0) return emptySeconds;
  if (beat > steps.length) return fadeOutSeconds;
  const nextAt = steps[beat]?.at ?? fadeAt;
  return nextAt - steps[beat - 1]!.at;
}

/**
 * Plays a scene again and again while it is visible. Remount the component when its texts change, because the height is
 * measured only at the start.
 */
export function useMockLoop({ steps, fadeAt }: MockScene) {
  const frame = useRef<HTMLElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  const split = useRef<HTMLDivElement>(null);
  const { isVisible, isInUse } = useSceneAttention(frame, stage);
  const [paused, setPaused] = useState(prefersReducedMotion);
  const [started, setStarted] = useState(!paused);
  /** Number of visible steps, plus one while the scene fades out. Undefined before the scene has begun. */
  const [beat, setBeat] = useState<number>();
  const count = beat && Math.min(beat, steps.length);
  const view = mockTimelineState(count ?? steps.length, steps);
  const faded = beat === steps.length + 1;
  // The scene stops at the finished summary while the visitor uses it.
  const playing = started && isVisible && !paused && !(view.recap && isInUse);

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
    if (!playing || beat === undefined) return undefined;
    const next = faded ? 0 : beat + 1;
    const timer = setTimeout(() => setBeat(next), secondsOfBeat(beat, { steps, fadeAt }) * 1000);
    return () => clearTimeout(timer);
  }, [playing, beat, faded, steps, fadeAt]);

  const togglePause = () => {
    setPaused(!paused);
    setStarted(true);
  };
  const step = count ? steps[count - 1] : undefined;
  return { frame, stage, split, view, faded, count, step, started, paused, togglePause };
}

export type MockLoop = ReturnType<typeof useMockLoop>;
