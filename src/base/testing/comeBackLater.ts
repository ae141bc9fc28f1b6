import { onTestFinished, vi } from 'vitest';

/** As when the user has been away long enough for others to change something. */
export function comeBackLater(): void {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31_000 });
  onTestFinished(() => void vi.useRealTimers());
  window.dispatchEvent(new Event('focus'));
}
