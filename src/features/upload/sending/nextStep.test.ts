import { expect, test } from 'vitest';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { type NextStep, nextStep, type Rest } from './nextStep.ts';

type Pieces = Partial<SegmentedRecordingManifest>;
type Copy = Partial<RecordingUploadRecoveryRecord>;

const lost: Pieces = { phase: 'CAPTURING', uploadMode: 'MULTIPART', retryRound: 0 };
const stopped: Pieces = { ...lost, phase: 'SEALED', multipartSealed: true };
const refused: Pieces = { ...stopped, phase: 'FAILED' };
const segments: Pieces = { ...lost, phase: 'SEALED', uploadMode: 'SEGMENTS' };
const parked: Pieces = { ...lost, phase: 'FAILED', directFallbackPending: true };

const file = new File(['sound'], 'talk.webm');
const waiting: Copy = { state: 'WAITING_FOR_NETWORK', file };
const left: Copy = { state: 'ACTION_REQUIRED', file };
const failed: Copy = { ...left, lastError: 'Refused' };
const asset = { id: 1 } as MomentAsset;
const long = { size: MAX_DIRECT_UPLOAD_BYTES + 1 } as File;
const tooLong: Copy = { ...waiting, file: long };
const sentShorter: Pieces = { ...stopped, asset, multipartSizeBytes: 9 };
const fallbackMoment = { title: 'Talk', occurredAt: '', idempotencyKey: 'orphaned-recording:1' };

const now = 1000;

test.each<[string, NextStep | Rest, Pieces | undefined, Copy | undefined]>([
  ['a recording that goes on', 'SEND_PIECES', lost, undefined],
  ['a recording that is complete here', 'SEND_PIECES', stopped, waiting],
  ['the same though an earlier version has asked the user', 'SEND_PIECES', stopped, failed],
  ['one that can only be sent in segments', 'SEND_PIECES', segments, undefined],
  [
    'one that the service puts together',
    'SEND_PIECES',
    { ...stopped, phase: 'FINALIZING' },
    waiting,
  ],
  ['one whose time has not come', 'LATER', { ...stopped, nextRetryAt: now + 1 }, waiting],
  ['pieces that never get through', 'END_PIECES', { ...stopped, retryRound: 8 }, waiting],
  ['the same where the whole is too long', 'SEND_PIECES', { ...stopped, retryRound: 8 }, tooLong],
  ['pieces that the service refuses, with nothing else', 'ASKS_USER', refused, undefined],
  ['the same with a copy', 'END_PIECES', refused, waiting],
  ['the same where an earlier version has asked the user', 'END_PIECES', refused, failed],
  ['a copy that takes the place of refused pieces', 'SEND_WHOLE', parked, waiting],
  ['a copy alone', 'SEND_WHOLE', undefined, waiting],
  ['a copy that is too long for that', 'CUT', undefined, tooLong],
  ['a copy that an earlier version left to the user', 'SEND_WHOLE', undefined, left],
  ['a copy of which its page still knows more', 'LATER', parked, { ...waiting, state: 'STANDBY' }],
  ['a copy that failed for a while', 'LATER', parked, { ...failed, nextTryAt: now + 1 }],
  ['the same a little later', 'SEND_WHOLE', parked, { ...failed, nextTryAt: now }],
  ['a copy that the service has refused', 'ASKS_USER', parked, failed],
  ['one whose moment does not take it', 'ASKS_USER', { ...refused, asset }, failed],
  ['one that can only be sent in pieces', 'ASKS_USER', refused, { ...failed, file: long }],
  ['a copy whose moment was deleted', 'ASKS_USER', undefined, { ...waiting, fallbackMoment }],
  [
    'the same once the user has agreed',
    'SEND_WHOLE',
    undefined,
    { ...waiting, fallbackMoment, newMomentConfirmed: true },
  ],
  ['a part of a recording', 'ASKS_USER', undefined, { ...waiting, partial: true }],
  ['a copy that has grown since its pieces were sent', 'SEND_LONGER', sentShorter, tooLong],
  ['a copy that is in its moment', 'FORGET', stopped, { ...waiting, attached: true }],
  ['a recording that was thrown away', 'DISCARD', { ...stopped, discardPending: true }, waiting],
  ['nothing', 'GONE', undefined, undefined],
])('%s: %s', (_, step, pieces, copy) => {
  const unsent = {
    pieces: pieces as SegmentedRecordingManifest | undefined,
    copy: copy as RecordingUploadRecoveryRecord | undefined,
  };
  expect(nextStep(unsent, now, true)).toBe(step);
});

test('what this page has saved only leaves the device, whatever that has noted', () => {
  const unsent = { pieces: stopped as SegmentedRecordingManifest, savedIn: 7 };
  expect(nextStep(unsent, now, false)).toBe('FORGET');
});

test('without a network it waits', () => {
  expect(nextStep({ copy: waiting as RecordingUploadRecoveryRecord }, now, false)).toBe('LATER');
});
