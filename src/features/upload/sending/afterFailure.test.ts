/*
 * Checks which changes `afterFailure` returns for a copy, a failure and the online state. The
 * first group merges them over a copy and reads the resulting status and whether a next attempt is
 * scheduled. The later tests switch from the whole file to pieces and look mainly at the phase,
 * which decides what is uploaded next.
 */
import { expect, test } from 'vitest';
import { UploadLostError } from '#models/assets/uploadErrors.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import type { Copy } from '../copies/copy.ts';
import { uploadStatusOf } from '../copies/status.ts';
import { afterFailure } from './afterFailure.ts';

/**
 * A copy whose whole file is being uploaded. The tests about pieces override `phase` and
 * `directFallbackPending`, and clear `localBackupRecoveryId` where no whole file exists.
 */
const file = {
  phase: 'FAILED',
  directFallbackPending: true,
  localBackupRecoveryId: 'file',
  retryRound: 3,
} as Copy;
const answer = (status: number) => new ReportedFailure('told', {}, status);

test.each([
  ['shows the reason and tries again if the service is busy', answer(503), true, 'failed', true],
  [
    'shows the reason and tries again if the service has lost the file',
    new UploadLostError('lost'),
    true,
    'failed',
    true,
  ],
  [
    'shows the reason and tries again if a part of the page could not be loaded',
    new Error('Failed to fetch dynamically imported module: /assets/sendWhole.js'),
    true,
    'failed',
    true,
  ],
  ['leaves a refused recording to the user', answer(400), true, 'failed', false],
  [
    'waits for the network if the request got no response',
    new Error('Failed to fetch'),
    true,
    'waiting',
    true,
  ],
  ['waits for the network if the device is offline', answer(400), false, 'waiting', true],
  [
    'tries again without a reason if the database has lost its connection',
    new DOMException('Connection lost', 'UnknownError'),
    true,
    'waiting',
    true,
  ],
])('%s', (_, failure, isOnline, status, goesOn) => {
  const noted = afterFailure(file, failure, isOnline);
  expect(uploadStatusOf({ ...file, ...noted })).toBe(status);
  // Only a case that is left to the user has no next time. A 400 ends there when online, but the
  // same 400 offline counts as 'LATER', because the connection is checked first.
  expect(noted.nextRetryAt !== undefined).toBe(goesOn);
});

test('uploads the whole file after the service has refused the pieces, without asking the user', () => {
  const pieces = { ...file, phase: 'SEALED', directFallbackPending: undefined } as Copy;
  const noted = { ...pieces, ...afterFailure(pieces, answer(400), true) };
  // Here a missing `nextRetryAt` doesn't mean that the user must act: the whole file simply has no
  // delay to wait for.
  expect(noted).toMatchObject({ phase: 'FAILED', error: undefined, nextRetryAt: undefined });
  expect(uploadStatusOf(noted)).toBe('waiting');
});

const diskFull = new DOMException('The disk is full', 'QuotaExceededError');

test.each([
  ['uploads the pieces again after a new sign-in', {}, answer(401), 'WAITING_FOR_NETWORK'],
  ['uploads the whole file if the disk cannot be used', {}, diskFull, 'FAILED'],
  [
    'uploads the pieces again if there is no whole file',
    { localBackupRecoveryId: undefined },
    diskFull,
    'WAITING_FOR_NETWORK',
  ],
  [
    'uploads later pieces of a running recording, although the service has refused one',
    { localBackupRecoveryId: undefined, phase: 'CAPTURING' },
    answer(400),
    'CAPTURING',
  ],
  [
    'asks the service again whether it has joined the pieces',
    { phase: 'FINALIZING' },
    answer(503),
    'FINALIZING',
  ],
] as const)('%s', (_, about, failure, phase) => {
  // `about` comes last, so that its phase, or an explicit undefined, replaces the default.
  const pieces = { ...file, phase: 'SEALED', directFallbackPending: undefined, ...about } as Copy;
  expect(afterFailure(pieces, failure, true).phase).toBe(phase);
});
