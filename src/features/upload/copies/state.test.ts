import { expect, test } from 'vitest';
import type { Copy } from './copy.ts';
import { reasonToWait } from './state.ts';

test.each<[Copy['phase'], string | undefined]>([
  ['CAPTURING', undefined],
  ['WAITING_FOR_NETWORK', 'Too slow'],
])('after minutes in the phase %s, the reason shown to the user is: %s', (phase, told) => {
  const waitingSince = Date.now() - 120_000;
  const about = { phase, retryRound: 3, waitingSince, error: 'Too slow', target: { momentId: 5 } };
  expect(reasonToWait(about as Copy)).toBe(told);
});
