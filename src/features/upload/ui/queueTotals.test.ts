/*
 * Checks the sums, the retry list and the message comparison with plain items, without a store or
 * a network.
 */
import { expect, test } from 'vitest';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { isOnRecoveryCard, queueTotals } from './queueTotals.ts';

/**
 * By default a stored recording whose upload has failed and isn't running.
 */
const item = (changes: Partial<RecordingUploadRecoveryItem> = {}): RecordingUploadRecoveryItem => ({
  id: 'item',
  durable: true,
  filename: 'talk.webm',
  sizeBytes: 1,
  createdAt: 0,
  requiresNewMomentConfirmation: false,
  status: 'failed',
  uploading: false,
  ...changes,
});
const none = new Set<string>();

test('gives the total progress only if each upload reports its own', () => {
  const sent = [0.5, 0.2].map((progress) => item({ uploading: true, progress }));
  const items = [...sent, item()];
  // (0.5 + 0.2) / 2 gives 35 percent. The third item has failed and isn't moving, so it counts in
  // the total but doesn't lower the average.
  expect(queueTotals(items, none)).toMatchObject({ total: 3, active: 2, percent: 35 });
  // Counts as active although uploading is false, and its missing progress makes the whole
  // percentage unknown.
  const silent = item({ status: 'inParts' });
  expect(queueTotals([...items, silent], none)).toMatchObject({ active: 3, percent: undefined });
});

test('counts a recording neither as active nor as failed while the service processes it or the network is missing', () => {
  const items = [item({ status: 'processing' }), item({ status: 'waiting' })];
  const totals = queueTotals(items, none);
  expect(totals).toMatchObject({ total: 2, active: 0, failures: 0 });
});

test('retries all failed recordings, except for those that need consent or are being checked', () => {
  const items = [
    item({ id: 'plain' }),
    item({ id: 'new', status: 'question' }),
    item({ id: 'asked' }),
  ];
  const { failures, retryable } = queueTotals(items, new Set(['asked']));
  // "plain" and "new" count as failed, while "asked" is being checked. The question then drops out
  // of the retry list.
  expect(failures).toBe(2);
  expect(retryable.map(({ id }) => id)).toEqual(['plain']);
});

const refused = item({ lastError: 'Too long' });

// In the first row, the waiting recording is stored and the user is online, so it doesn't concern
// them and only the refused one remains.
test.each([
  ['the same error on the card', [refused, item({ status: 'waiting' })], true],
  ['another error on the card', [item({ lastError: 'Too large' })], false],
  ['several recordings', [refused, refused], false],
  ['no recording', [], false],
])('tells whether the recovery card already shows an error, with %s', (_, items, isTold) => {
  expect(isOnRecoveryCard('Too long', items, true)).toBe(isTold);
});
