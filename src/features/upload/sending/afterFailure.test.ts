import { expect, test } from 'vitest';
import { UploadLostError } from '#models/assets/uploadErrors.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import type { Copy } from '../copies/copy.ts';
import { stateOf } from '../copies/state.ts';
import { afterFailure } from './afterFailure.ts';

const file = {
  phase: 'FAILED',
  directFallbackPending: true,
  localBackupRecoveryId: 'file',
  retryRound: 3,
} as Copy;
const answer = (status: number) => new ReportedFailure('told', {}, status);

test.each([
  ['a busy service says why, and is asked again', answer(503), true, 'ACTION_REQUIRED', true],
  ['so is one that has lost the file', new UploadLostError('lost'), true, 'ACTION_REQUIRED', true],
  [
    'so is one after a part of the page was missing',
    new Error('Failed to fetch dynamically imported module: /assets/sendWhole.js'),
    true,
    'ACTION_REQUIRED',
    true,
  ],
  ['one that refuses leaves it to the user', answer(400), true, 'ACTION_REQUIRED', false],
  ['a lost network needs no word', new Error('Failed to fetch'), true, 'WAITING_FOR_NETWORK', true],
  ['nor does a device without one', answer(400), false, 'WAITING_FOR_NETWORK', true],
  [
    'nor do databases that have broken off',
    new DOMException('Connection lost', 'UnknownError'),
    true,
    'WAITING_FOR_NETWORK',
    true,
  ],
])('%s', (_, failure, isOnline, state, goesOn) => {
  const noted = afterFailure(file, failure, isOnline);
  expect(stateOf({ ...file, ...noted })).toBe(state);
  expect(noted.nextRetryAt !== undefined).toBe(goesOn);
});

test('pieces that the service refuses make room for the whole file, and nobody is asked', () => {
  const pieces = { ...file, phase: 'SEALED', directFallbackPending: undefined } as Copy;
  const noted = { ...pieces, ...afterFailure(pieces, answer(400), true) };
  expect(noted).toMatchObject({ phase: 'FAILED', error: undefined, nextRetryAt: undefined });
  expect(stateOf(noted)).toBe('WAITING_FOR_NETWORK');
});
