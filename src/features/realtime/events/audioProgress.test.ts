/*
 * Checks both limits of a stall, lag and idle time, one millisecond around each.
 */
import { expect, test } from 'vitest';
import { RealtimeAudioProgress } from './audioProgress.ts';

test('reports a stall if the service is far behind and makes no progress', () => {
  const progress = new RealtimeAudioProgress();
  progress.reset(0);
  progress.observe('audio', 5000, 1000);
  // 4000 is below the 5000 already reached, so the timeout still counts from 1000.
  progress.observe('transcript', 4000, 9000);
  expect(progress.stalled(15_001, 15_999)).toBe(false);
  expect(progress.stalled(15_001, 16_000)).toBe(true);
  expect(progress.stalled(15_000, 16_000)).toBe(false);
});
