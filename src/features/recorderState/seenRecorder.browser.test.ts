/*
 * Checks that the throttled view of the recorder catches up when a hidden page becomes visible,
 * using a test recording with its own clock.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { writeRecorder } from './recorderStore.ts';
import { followThrottledRecorder, seenRecorder } from './seenRecorder.ts';
import { testTake } from './testTake.ts';

test('shows the whole recorded time as soon as the user returns to the page', () => {
  // Only `performance` is faked, so the test can move the measured time by five seconds without
  // waiting.
  vi.useFakeTimers({ toFake: ['performance'] });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const { clock } = testTake();
  const shown: number[] = [];
  const unfollow = followThrottledRecorder(() => shown.push(seenRecorder().elapsed));
  onTestFinished(() => {
    unfollow();
    clock.end();
    vi.useRealTimers();
  });
  writeRecorder({ phase: 'recording' });
  clock.start();
  vi.advanceTimersByTime(5000);
  // The page must count as visible before the event is sent, because listeners read
  // `document.hidden` when it arrives.
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  // A single entry means that the listener wasn't called while the page was hidden, and 5000 ms
  // appear as 5 seconds.
  expect(shown).toEqual([5]);
});
