/*
 * Checks which reason a delayed copy gives, and when its delay starts to show.
 */
import { expect, test } from 'vitest';
import type { Copy } from './copy.ts';
import { reasonToWait, showDelayAt } from './state.ts';

test.each<[Copy['phase'], string | undefined]>([
  ['CAPTURING', undefined],
  ['WAITING_FOR_NETWORK', 'Too slow'],
])('after minutes in the phase %s, the reason shown to the user is: %s', (phase, told) => {
  // Two minutes exceed the one-minute threshold, so only the phase can hide the reason.
  const waitingSince = Date.now() - 120_000;
  const about = { phase, retryRound: 3, waitingSince, error: 'Too slow', target: { momentId: 5 } };
  expect(reasonToWait(about as Copy)).toBe(told);
});

test('shows a delay after a minute at most, even if the clock has been set back since its start', () => {
  const anHour = 3_600_000;
  // Taken as it is, this start would put off the notice for 61 minutes.
  const copy = { phase: 'SEALED', retryRound: 1, waitingSince: Date.now() + anHour } as Copy;
  expect(showDelayAt(copy)).toBeLessThanOrEqual(Date.now() + 60_000);
});
