import { expect, test } from 'vitest';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { Copy } from '../copies/copy.ts';
import { type NextStep, nextStep, type Rest } from './nextStep.ts';

type Facts = Partial<Copy>;

const target = { momentId: 7 };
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
const long: Facts = { ...file, localBackupSizeBytes: MAX_DIRECT_UPLOAD_BYTES + 1 };
const parked: Facts = { ...refused, ...file, directFallbackPending: true };
const asset = { id: 1, size_bytes: 5 } as MomentAsset;
const fallback = { title: 'Talk', occurredAt: '', idempotencyKey: 'orphaned-recording:1' };
const orphaned: Facts = { ...parked, target: { fallback } };
const error = 'Refused';

const now = 1000;

test.each<[string, NextStep | Rest, Facts | undefined]>([
  ['a recording that goes on', 'SEND_PIECES', lost],
  ['a recording that is complete here', 'SEND_PIECES', { ...stopped, ...file }],
  ['one that can only be sent in segments', 'SEND_PIECES', segments],
  ['one that the service puts together', 'SEND_PIECES', { ...stopped, phase: 'FINALIZING' }],
  ['one whose time has not come', 'LATER', { ...stopped, nextRetryAt: now + 1 }],
  [
    'one whose clock was set back since',
    'SEND_PIECES',
    { ...stopped, nextRetryAt: now + 3_600_000 },
  ],
  ['pieces that never get through', 'END_PIECES', { ...stopped, ...file, retryRound: 8 }],
  ['the same where the whole is too long', 'SEND_PIECES', { ...stopped, ...long, retryRound: 8 }],
  ['pieces that the service refuses, with nothing else', 'ASKS_USER', refused],
  ['the same with a whole file', 'END_PIECES', { ...refused, ...file }],
  ['the same where an earlier version has asked', 'END_PIECES', { ...refused, ...file, error }],
  ['a file that takes the place of refused pieces', 'SEND_WHOLE', parked],
  ['a file that is too long for that', 'CUT', { ...parked, ...long }],
  [
    'a long file whose upload has broken off',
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
    'a file of which its page still knows more',
    'LATER',
    { ...parked, attachmentTargetConfirmed: false },
  ],
  ['a file that failed for a while', 'LATER', { ...parked, error, nextRetryAt: now + 1 }],
  ['the same a little later', 'SEND_WHOLE', { ...parked, error, nextRetryAt: now }],
  ['a file that the service has refused', 'ASKS_USER', { ...parked, error }],
  ['what the service has', 'ADD_TO_MOMENT', { ...stopped, ...file, phase: 'COMPLETED', asset }],
  ['the same whose page still knows more', 'LATER', { ...lost, phase: 'COMPLETED', asset }],
  ['what its moment does not take', 'ASKS_USER', { ...refused, ...file, asset, error }],
  ['one that can only be sent in pieces', 'ASKS_USER', { ...refused, ...long, error }],
  ['a recording whose moment was deleted', 'ASKS_USER', orphaned],
  ['the same once its user has agreed', 'SEND_WHOLE', { ...orphaned, newMomentConfirmed: true }],
  ['a part of a recording', 'ASKS_USER', { ...parked, partial: true }],
  [
    'a file that has grown since its pieces were sent',
    'SEND_LONGER',
    { ...stopped, ...long, asset, multipartSizeBytes: 9 },
  ],
  ['a recording that is in its moment', 'FORGET', { ...stopped, ...file, attachedMomentId: 7 }],
  ['a recording that was thrown away', 'DISCARD', { ...stopped, discardPending: true }],
  ['nothing', 'GONE', undefined],
])('%s: %s', (_, step, recording) => {
  expect(nextStep(recording as Copy | undefined, now, true)).toBe(step);
});

test('without a network it waits, but what has arrived leaves the device', () => {
  expect(nextStep(parked as Copy, now, false)).toBe('LATER');
  expect(nextStep({ ...parked, attachedMomentId: 7 } as Copy, now, false)).toBe('FORGET');
});
