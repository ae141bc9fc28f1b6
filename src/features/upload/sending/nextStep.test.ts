/*
 * Checks the order of the decisions in `nextStep`. Each row of the table gives a description, the
 * expected step and a partial copy, built by spreading small sets of facts over each other, so
 * that a later property overrides an earlier one. The clock and the online state are passed as
 * arguments, so the rows need no timers, storage or service.
 */
import { expect, test } from 'vitest';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { Copy } from '../copies/copy.ts';
import { type NextStep, nextStep, type NoStep } from './nextStep.ts';

/**
 * A row names just the fields that its case depends on. The casts to `Copy` below hide the absent
 * ones from the compiler, so a decision that begins to read another field gets undefined here.
 */
type Facts = Partial<Copy>;

const target = { momentId: 7 };
/**
 * Has no confirmed target. Pieces are sent all the same, because `nextStep` returns 'SEND_PIECES'
 * before it looks at the target.
 */
const lost: Facts = { phase: 'CAPTURING', uploadMode: 'MULTIPART', retryRound: 0 };
const stopped: Facts = {
  ...lost,
  phase: 'SEALED',
  multipartSealed: true,
  target,
  attachmentTargetConfirmed: true,
};
const refused: Facts = { ...stopped, phase: 'FAILED' };
const segments: Facts = { ...lost, phase: 'SEALED', uploadMode: 'SEGMENTS' };
const file: Facts = { localBackupRecoveryId: 'file', localBackupSizeBytes: 5 };
/**
 * One byte above the limit, so a comparison that is off by one changes the rows that use it.
 */
const long: Facts = { ...file, localBackupSizeBytes: MAX_DIRECT_UPLOAD_BYTES + 1 };
const parked: Facts = { ...refused, ...file, directFallbackPending: true };
/**
 * The growth check ignores `size_bytes` and compares with `multipartSizeBytes`. Rows without that
 * field have an unknown uploaded size and count as not grown.
 */
const asset = { id: 1, size_bytes: 5 } as MomentAsset;
const fallback = { title: 'Talk', occurredAt: '', idempotencyKey: 'orphaned-recording:1' };
const orphaned: Facts = { ...parked, target: { fallback } };
const error = 'Refused';

/**
 * Due times are relative to this value: 1001 is not due yet and 1000 is. A time a whole hour ahead
 * counts as due, because the clock must have been set back.
 */
const now = 1000;

// The interrupted long file is cut because 9 MiB exceeds one part of 8 MiB, the type and the
// duration are allowed, and `objectUploaded` is false.
test.each<[string, NextStep | NoStep, Facts | undefined]>([
  ['a recording in progress', 'SEND_PIECES', lost],
  ['a finished recording', 'SEND_PIECES', { ...stopped, ...file }],
  ['a recording in segments', 'SEND_PIECES', segments],
  [
    'a recording whose pieces the service is joining',
    'SEND_PIECES',
    { ...stopped, phase: 'FINALIZING' },
  ],
  ['a recording whose next attempt is not due', 'LATER', { ...stopped, nextRetryAt: now + 1 }],
  [
    'a recording whose device has set back its clock',
    'SEND_PIECES',
    { ...stopped, nextRetryAt: now + 3_600_000 },
  ],
  ['stuck pieces with a whole file', 'END_PIECES', { ...stopped, ...file, retryRound: 8 }],
  [
    'stuck pieces with a file that is too large for one upload',
    'SEND_PIECES',
    { ...stopped, ...long, retryRound: 8 },
  ],
  ['refused pieces without a whole file', 'ASKS_USER', refused],
  ['refused pieces with a whole file', 'END_PIECES', { ...refused, ...file }],
  [
    'refused pieces with an error from an earlier version',
    'END_PIECES',
    { ...refused, ...file, error },
  ],
  ['a whole file that replaces refused pieces', 'SEND_WHOLE', parked],
  ['a whole file that is too large for one upload', 'CUT', { ...parked, ...long }],
  [
    'a long file whose upload was interrupted',
    'CUT',
    {
      ...parked,
      localBackupSizeBytes: 9 * 1024 * 1024,
      mimeType: 'audio/mp4',
      durationMs: 1000,
      uploadCheckpoint: { clientUploadKey: 'key', uploadId: 'begun', objectUploaded: false },
    },
  ],
  [
    'a file whose target may still change',
    'LATER',
    { ...parked, attachmentTargetConfirmed: false },
  ],
  ['a file whose next attempt is not due', 'LATER', { ...parked, error, nextRetryAt: now + 1 }],
  ['a file whose next attempt is due', 'SEND_WHOLE', { ...parked, error, nextRetryAt: now }],
  ['a file that the service has refused', 'ASKS_USER', { ...parked, error }],
  ['uploaded sound', 'ADD_TO_MOMENT', { ...stopped, ...file, phase: 'COMPLETED', asset }],
  ['uploaded sound whose target may still change', 'LATER', { ...lost, phase: 'COMPLETED', asset }],
  ['uploaded sound that the moment refuses', 'ASKS_USER', { ...refused, ...file, asset, error }],
  [
    'refused pieces with a file that is too large for one upload',
    'ASKS_USER',
    { ...refused, ...long, error },
  ],
  ['a recording whose moment was deleted', 'ASKS_USER', orphaned],
  [
    'a recording whose user has agreed to a new moment',
    'SEND_WHOLE',
    { ...orphaned, newMomentConfirmed: true },
  ],
  [
    'a file that has grown since its upload',
    'SEND_LONGER',
    { ...stopped, ...long, asset, multipartSizeBytes: 9 },
  ],
  ['a recording in its moment', 'DELETE_COPY', { ...stopped, ...file, attachedMomentId: 7 }],
  ['a deleted recording', 'DISCARD', { ...stopped, discardPending: true }],
  ['a missing copy', 'GONE', undefined],
])('the next step for %s is %s', (_, step, recording) => {
  expect(nextStep(recording as Copy | undefined, now, true)).toBe(step);
});

test('waits while the device is offline, but still deletes the copy of a saved recording', () => {
  // The table expects 'SEND_WHOLE' for the same facts, so the online flag alone makes the
  // difference. `attachedMomentId` is checked before that flag.
  expect(nextStep(parked as Copy, now, false)).toBe('LATER');
  expect(nextStep({ ...parked, attachedMomentId: 7 } as Copy, now, false)).toBe('DELETE_COPY');
});
