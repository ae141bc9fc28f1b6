/*
 * Plays ten seconds of sound, a gap of 150 seconds and one second more, and checks how much of the
 * gap counts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RecordingClock } from './clock.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

const sleep = 150_000;

// At 8000 bytes a second the gap would bring 1,200,000. Only 8000 is under a quarter of that, so
// one second of it counts: 10 + 1 + 1.
test.each([
  ['a sleep, of which nothing was heard, does not count', 8000, 12],
  ['what was heard while the page stood still counts', 8 * sleep, 161],
  ['neither does a pause', 0, 11],
])('%s', (_, bytesAfter, expected) => {
  const clock = new RecordingClock();
  clock.start();
  const record = (seconds: number) => {
    for (let second = 0; second < seconds; second += 1) {
      vi.advanceTimersByTime(1000);
      clock.hear(8000);
    }
  };
  record(10);
  if (bytesAfter === 0) clock.pause();
  vi.advanceTimersByTime(sleep);
  if (bytesAfter === 0) clock.resume();
  else clock.hear(bytesAfter);
  record(1);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(expected);
});
