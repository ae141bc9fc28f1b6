import { onTestFinished, vi } from 'vitest';

/** Until the end of the test, what would leave by itself after some seconds stays: a busy machine may press it later. */
export function keepToasts(): void {
  vi.useFakeTimers({ toFake: ['setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
}
