import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RecordingClock } from './clock.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

const sleep = 150_000;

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

test('sound that a busy device hands over late counts, though it looked like a sleep', () => {
  const clock = new RecordingClock();
  clock.start();
  const hear = (ms: number, bytes: number) => {
    vi.advanceTimersByTime(ms);
    clock.hear(bytes);
  };
  for (let second = 0; second < 10; second += 1) hear(1000, 8000);
  hear(20_000, 400);
  hear(1000, 21 * 8000);
  hear(1000, 8000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(32);
});

test('a sleep is noticed although the recorder began with little more than the head of its file', () => {
  const clock = new RecordingClock();
  clock.start();
  const hear = (ms: number, bytes: number) => {
    vi.advanceTimersByTime(ms);
    clock.hear(bytes);
  };
  hear(1000, 800);
  for (let second = 0; second < 10; second += 1) hear(1000, 8000);
  hear(20_000, 8000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(12);
});

test('what the browser lets nobody hear does not count', () => {
  const leftOut: number[] = [];
  const clock = new RecordingClock();
  clock.onLeftOut = (ms) => leftOut.push(ms);
  clock.start();
  for (let second = 0; second < 3; second += 1) {
    vi.advanceTimersByTime(1000);
    clock.hear(8000);
  }
  clock.stand();
  vi.advanceTimersByTime(9000);
  // A page that is hidden asks the recorder for its last sound.
  clock.hear(0);
  expect(clock.elapsedSeconds).toBe(3);
  const between = performance.now() - 1000;
  clock.goOn();
  vi.advanceTimersByTime(2000);
  clock.stop();
  expect([clock.elapsedSeconds, leftOut]).toEqual([5, [9000]]);
  expect([between, performance.now()].map((time) => clock.stoodStillAt(time))).toEqual([
    true,
    false,
  ]);
});

test('sound that stopped before the first second does not count until it is back', () => {
  const clock = new RecordingClock();
  clock.stand();
  vi.advanceTimersByTime(2000);
  clock.start();
  vi.advanceTimersByTime(13_000);
  clock.goOn();
  vi.advanceTimersByTime(4000);
  clock.stop();
  expect(clock.elapsedSeconds).toBe(4);
});

test('a second is counted as soon as it is full, after a pause, too', () => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] });
  vi.stubGlobal('document', { hidden: false });
  const clock = new RecordingClock();
  clock.start();
  vi.advanceTimersByTime(1400);
  clock.pause();
  vi.advanceTimersByTime(700);
  clock.resume();
  vi.advanceTimersByTime(600);
  expect(clock.elapsedSeconds).toBe(2);
  clock.end();
  vi.unstubAllGlobals();
});
