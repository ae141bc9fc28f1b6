/*
 * Moves fake time and the end of the live audio separately, to show which of them drives the
 * clock.
 */
import { expect, test, vi } from 'vitest';
import { CaptureClock } from './captureClock.ts';

test('follows the live audio of a managed recording, and runs by itself after live transcription has ended', () => {
  vi.useFakeTimers();
  const segment = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const clock = new CaptureClock(0, () => segment);
  clock.start();
  vi.advanceTimersByTime(5000);
  expect(clock.mediaTimeMs()).toBe(0);
  segment.mediaEndMs = 5000n;
  expect(clock.mediaTimeMs()).toBe(5000);

  // Both times stand at 5000 ms, so no audio is missing and the clock continues from there.
  clock.detach();
  vi.advanceTimersByTime(3000);
  expect(clock.mediaTimeMs()).toBe(8000);
  vi.useRealTimers();
});
