/*
 * Drives a `RecordingClock` through sleeps, pauses, interruptions and late sound, and checks how
 * many whole seconds it counts. Tests advance a fake `performance.now()` and report sound at 8000
 * bytes per second. Only the last two tests also fake `setTimeout`, so in the others the count
 * changes through direct calls such as `stop`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RecordingClock } from './clock.ts';
import { useRecorderStore } from './recorderStore.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

const sleep = 150_000;

// After ten seconds comes a gap of 150. One second's worth of bytes adds one second (10 + 1 + 1 =
// 12), while 8 bytes for each millisecond of the gap cover it all (10 + 150 + 1 = 161).
test.each([
  ['does not count the time in which the device slept', 8000, 12],
  ['counts sound that arrives late because the page was frozen', 8 * sleep, 161],
  ['does not count a pause', 0, 11],
])('%s', (_, bytesAfter, expected) => {
  const clock = new RecordingClock();
  clock.start();
  const record = (seconds: number) => {
    for (let second = 0; second < seconds; second += 1) {
      vi.advanceTimersByTime(1000);
      clock.addSound(8000);
    }
  };
  record(10);
  if (bytesAfter === 0) clock.pause();
  vi.advanceTimersByTime(sleep);
  if (bytesAfter === 0) clock.resume();
  else clock.addSound(bytesAfter);
  record(1);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(expected);
});

test('counts sound that a busy device delivers late, after a gap that looked like a sleep', () => {
  const clock = new RecordingClock();
  clock.start();
  const hear = (ms: number, bytes: number) => {
    vi.advanceTimersByTime(ms);
    clock.addSound(bytes);
  };
  for (let second = 0; second < 10; second += 1) hear(1000, 8000);
  hear(20_000, 400);
  // These bytes cover 21 seconds, so the 20 seconds taken for a sleep count again: 10 + 20 + 1 + 1
  // = 32.
  hear(1000, 21 * 8000);
  hear(1000, 8000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(32);
});

test('notices a sleep although the first chunk held little more than the header of the file', () => {
  const clock = new RecordingClock();
  clock.start();
  const hear = (ms: number, bytes: number) => {
    vi.advanceTimersByTime(ms);
    clock.addSound(bytes);
  };
  hear(1000, 800);
  for (let second = 0; second < 10; second += 1) hear(1000, 8000);
  // Only one of these 20 seconds has sound: 1 + 10 + 1 = 12.
  hear(20_000, 8000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(12);
});

test('does not count the time in which the browser delivers no sound', () => {
  const leftOut: number[] = [];
  const clock = new RecordingClock();
  clock.onLeftOut = (ms) => leftOut.push(ms);
  clock.start();
  for (let second = 0; second < 3; second += 1) {
    vi.advanceTimersByTime(1000);
    clock.addSound(8000);
  }
  clock.suspend();
  vi.advanceTimersByTime(9000);
  // When a page is hidden, the client requests the encoder's last data, which may be empty.
  clock.addSound(0);
  expect(clock.elapsedSeconds).toBe(3);
  // Lies one second before the interruption ends, so it must still be recognised afterwards.
  const between = performance.now() - 1000;
  clock.endSuspension();
  vi.advanceTimersByTime(2000);
  clock.stop();
  expect([clock.elapsedSeconds, leftOut]).toEqual([5, [9000]]);
  expect([between, performance.now()].map((time) => clock.wasSuspendedAt(time))).toEqual([
    true,
    false,
  ]);
});

// `start` moves the beginning of the interruption to its own time. Otherwise 15 seconds instead of
// 13 would be subtracted, leaving 2 rather than 4.
test('starts to count late if the sound was interrupted while the recording began', () => {
  const clock = new RecordingClock();
  clock.suspend();
  vi.advanceTimersByTime(2000);
  clock.start();
  vi.advanceTimersByTime(13_000);
  clock.endSuspension();
  vi.advanceTimersByTime(4000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(4);
});

test('counts a second as soon as it is complete, also after a pause', () => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] });
  const clock = new RecordingClock();
  clock.start();
  vi.advanceTimersByTime(1400);
  clock.pause();
  vi.advanceTimersByTime(700);
  clock.resume();
  // The pause began 400 ms into the second second, so 600 ms complete it.
  vi.advanceTimersByTime(600);
  expect(clock.elapsedSeconds).toBe(2);
  clock.end();
});

test('skips no second if a timer fires early and the page takes time to show the clock', () => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] });
  // Each write to the store takes 0.7 ms here, so a second can become complete during `refresh`.
  const stopRendering = useRecorderStore.subscribe(() => void vi.advanceTimersByTime(0.7));
  const clock = new RecordingClock();
  clock.start();
  vi.advanceTimersByTime(1010);
  expect(clock.elapsedSeconds).toBe(1);
  // `stop` would refresh the count and hide a skipped second, so the check comes first.
  clock.end();
  stopRendering();
});
