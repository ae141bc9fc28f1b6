import { onTestFinished, vi } from 'vitest';

/** Until the end of the test, what waits exactly so long goes on at once. All other times pass as they do. */
export function skipWaits(milliseconds: number): void {
  const { setTimeout } = window;
  const skipping = (work: TimerHandler, delay?: number) =>
    setTimeout(work, delay === milliseconds ? 0 : delay);
  vi.stubGlobal('setTimeout', skipping);
  onTestFinished(() => void vi.unstubAllGlobals());
}
