/*
 * Checks the error text in a copy's queue item, and when its delay starts to show.
 */
import { expect, test } from 'vitest';
import type { Copy } from './copy.ts';
import { itemOf, showDelayAt } from './status.ts';

test.each<[Copy['phase'], string | undefined]>([
  ['CAPTURING', undefined],
  ['WAITING_FOR_NETWORK', 'Too slow'],
])('after minutes in the phase %s, the reason shown to the user is: %s', (phase, reason) => {
  const waitingSince = Date.now() - 120_000;
  const target = { momentId: 5 };
  // Without the confirmation, `itemOf` returns undefined for an upload that isn't running, and the
  // second row would fail.
  const targeted = { target, attachmentTargetConfirmed: true };
  const copy = { phase, retryRound: 3, waitingSince, error: 'Too slow', ...targeted } as Copy;
  // A copy without a queue item also counts as giving no reason.
  expect(itemOf(copy, {})?.lastError).toBe(reason);
});

test('shows a delay after a minute at most, even if the clock has been set back since its start', () => {
  const anHour = 3_600_000;
  const copy = { phase: 'SEALED', retryRound: 1, waitingSince: Date.now() + anHour } as Copy;
  // `Infinity` would fail here too.
  expect(showDelayAt(copy)).toBeLessThanOrEqual(Date.now() + 60_000);
});
