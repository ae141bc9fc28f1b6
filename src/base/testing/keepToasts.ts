import { onTestFinished, vi } from 'vitest';

/** Keeps toasts open until the end of the test. On a busy machine they could disappear before the test presses them. */
export function keepToasts(): void {
  vi.useFakeTimers({ toFake: ['setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
}
