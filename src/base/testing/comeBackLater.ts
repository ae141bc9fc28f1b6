import { onTestFinished, vi } from 'vitest';

/** Simulates a user who returns to the page after 31 seconds, when its data counts as outdated. */
export function comeBackLater(): void {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31_000 });
  onTestFinished(() => void vi.useRealTimers());
  window.dispatchEvent(new Event('focus'));
}
