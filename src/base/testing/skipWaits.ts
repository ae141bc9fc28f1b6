import { onTestFinished, vi } from 'vitest';

/** Until the end of the test, timeouts of exactly this length fire at once. All others stay as they are. */
export function skipWaits(milliseconds: number): void {
  const { setTimeout } = window;
  const skipping = (work: TimerHandler, delay?: number) =>
    setTimeout(work, delay === milliseconds ? 0 : delay);
  vi.stubGlobal('setTimeout', skipping);
  onTestFinished(() => void vi.unstubAllGlobals());
}
