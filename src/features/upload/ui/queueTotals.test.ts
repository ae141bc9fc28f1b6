import { expect, test } from 'vitest';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { isOnRecoveryCard, queueTotals } from './queueTotals.ts';

const item = (changes: Partial<RecordingUploadRecoveryItem> = {}): RecordingUploadRecoveryItem => ({
  id: 'item',
  durable: true,
  partial: false,
  filename: 'talk.webm',
  sizeBytes: 1,
  createdAt: 0,
  requiresNewMomentConfirmation: false,
  state: 'ACTION_REQUIRED',
  uploading: false,
  ...changes,
});
const none = new Set<string>();

test('all that is sent counts towards the progress, once each of it can tell how far it is', () => {
  const sent = [0.5, 0.2].map((progress) => item({ uploading: true, progress }));
  const items = [...sent, item()];
  expect(queueTotals(items, none)).toMatchObject({ total: 3, active: 2, percent: 35 });
  const silent = item({ state: 'MULTIPART_UPLOADING' });
  expect(queueTotals([...items, silent], none)).toMatchObject({ active: 3, percent: undefined });
});

test('what the service works on, or waits for the network, is neither sent nor failed', () => {
  const items = [item({ state: 'CLOUD_PROCESSING' }), item({ state: 'WAITING_FOR_NETWORK' })];
  const totals = queueTotals(items, none);
  expect(totals).toMatchObject({ total: 2, active: 0, failures: 0 });
});

test('all are tried again but those that become a moment of their own, and those just asked about', () => {
  const items = [
    item({ id: 'plain' }),
    item({ id: 'partial', partial: true }),
    item({ id: 'new', requiresNewMomentConfirmation: true }),
    item({ id: 'asked' }),
  ];
  const { failures, retryable } = queueTotals(items, new Set(['asked']));
  expect(failures).toBe(3);
  expect(retryable.map(({ id }) => id)).toEqual(['plain']);
});

const refused = item({ lastError: 'Too long' });

test.each([
  ['its own card', [refused, item({ state: 'WAITING_FOR_NETWORK' })], true],
  ['another card', [item({ lastError: 'Too large' })], false],
  ['a card that may have been put away', [refused, refused], false],
  ['no card', [], false],
])('whether a refusal with %s is told there', (_, items, isTold) => {
  expect(isOnRecoveryCard('Too long', items, true)).toBe(isTold);
});
