import { onTestFinished, vi } from 'vitest';

/** Until the end of the test, timeouts of exactly this length fire at once. All others stay as they are. */
export function skipWaits(milliseconds: number): void {
  const { setTimeout } = window;
  const skipping = (work: TimerHandler, delay?: number) =>
    setTimeout(work, delay === milliseconds ? 0 : delay);
  vi.stubGlobal('setTimeout', skipping);
  onTestFinished(() => void vi.unstubAllGlobals());
}

/** Until the end of the test, what waits exactly so long waits until the returned function is called. */
export function holdWaits(milliseconds: number): () => void {
  const { setTimeout } = window;
  const held: (() => void)[] = [];
  const holding = (work: () => void, delay?: number) =>
    delay === milliseconds ? void held.push(work) : setTimeout(work, delay);
  vi.stubGlobal('setTimeout', holding);
  onTestFinished(() => void vi.unstubAllGlobals());
  return () => held.splice(0).forEach((work) => work());
}
