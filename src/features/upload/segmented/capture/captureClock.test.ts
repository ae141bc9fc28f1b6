/*
 * Fake timers move the recorded time while the segment object is changed in place, so the lag can
 * be checked as recorded time minus the segment's end.
 */
import { expect, test, vi } from 'vitest';
import { CaptureClock } from './captureClock.ts';

test('the live sound lacks what came late until it is there, and all that comes after its end', () => {
  vi.useFakeTimers();
  const segment = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const clock = new CaptureClock(0, () => segment);
  clock.start();
  vi.advanceTimersByTime(5000);
  expect(clock.liveLagMs).toBe(5000);
  segment.mediaEndMs = 5000n;
  expect(clock.liveLagMs).toBe(0);

  // The segment's end stays at 5000 after detaching, so 8000 recorded leaves 3000.
  clock.detach();
  vi.advanceTimersByTime(3000);
  expect(clock.liveLagMs).toBe(3000);
  expect(clock.mediaTimeMs()).toBe(8000);
  vi.useRealTimers();
});
