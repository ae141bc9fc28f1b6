/*
 * Checks which step nextStep picks for pairs of pieces and copy, either of which may be missing.
 * The fixtures build on one another, each changing just the fields that move the decision, and the
 * table combines them. Neighbouring rows often differ in a single field, which shows what tips the
 * result.
 */
import { expect, test } from 'vitest';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import type { RecordingUploadRecoveryRecord } from '../copies/records.ts';
import type { SegmentedRecordingManifest } from '../pieces/device/records.ts';
import { type NextStep, nextStep } from './nextStep.ts';

type Pieces = Partial<SegmentedRecordingManifest>;
type Copy = Partial<RecordingUploadRecoveryRecord>;

const lost: Pieces = { phase: 'CAPTURING', uploadMode: 'MULTIPART', multipartSealed: false };
/**
 * multipartSealed alone makes isSealed true, so these pieces can be sent whether or not there is a
 * copy.
 */
const stopped: Pieces = { ...lost, phase: 'SEALED', multipartSealed: true };
/**
 * Failed, but without directFallbackPending: a failed copy beside these pieces counts as not yet
 * tried whole and is sent. Beside parked, the same copy goes to the user.
 */
const refused: Pieces = { ...stopped, phase: 'FAILED' };
/**
 * Here multipartSealed stays false, so isSealed holds only through its SEGMENTS branch, which also
 * needs a phase that is neither capturing nor FAILED.
 */
const segments: Pieces = { ...lost, phase: 'SEALED', uploadMode: 'SEGMENTS' };
const parked: Pieces = { ...lost, phase: 'FAILED', directFallbackPending: true };

const waiting: Copy = { state: 'WAITING_FOR_NETWORK' };
/**
 * It takes lastError as well as the state to count as refused; ACTION_REQUIRED alone still gives
 * SEND_COPY. The empty file has size 0 and so is within the direct limit.
 */
const failed: Copy = { state: 'ACTION_REQUIRED', lastError: 'Refused', file: new File([], '') };
const asset = { id: 1 } as MomentAsset;
/**
 * One byte over the limit, which itself is still allowed. Only the size is read, so a plain object
 * will do.
 */
const long = { size: MAX_DIRECT_UPLOAD_BYTES + 1 } as File;
const fallbackMoment = { title: 'Talk', occurredAt: '', idempotencyKey: 'orphaned-recording:1' };

test.each<[string, NextStep, Pieces | undefined, Copy | undefined]>([
  ['a page that was lost while it recorded', 'SEAL', lost, undefined],
  ['one that was lost while it stopped', 'SEAL', { ...lost, phase: 'STOPPING' }, undefined],
  ['a recording that is complete here', 'SEND_PIECES', stopped, waiting],
  ['one that can only be sent in segments', 'SEND_PIECES', segments, undefined],
  ['one that has no network', 'SEND_PIECES', { ...stopped, phase: 'WAITING_FOR_NETWORK' }, waiting],
  [
    'one that the service puts together',
    'SEND_PIECES',
    { ...stopped, phase: 'FINALIZING' },
    waiting,
  ],
  ['pieces that the service refuses, with nothing else', 'SEND_PIECES', refused, undefined],
  ['a copy that takes the place of refused pieces', 'SEND_COPY', parked, waiting],
  ['a copy alone', 'SEND_COPY', undefined, waiting],
  [
    'a copy that an earlier version left to the user',
    'SEND_COPY',
    undefined,
    { state: 'ACTION_REQUIRED' },
  ],
  ['a copy that this page sends', 'LEAVE', parked, { state: 'STANDBY' }],
  ['a copy of which the service has refused the pieces', 'SEND_COPY', refused, failed],
  ['one whose moment does not take it', 'ASK_USER', { ...refused, asset }, failed],
  ['one that can only be sent in pieces', 'ASK_USER', refused, { ...failed, file: long }],
  ['a copy that the service has refused', 'ASK_USER', parked, failed],
  ['a copy whose moment was deleted', 'ASK_USER', undefined, { ...waiting, fallbackMoment }],
  [
    'the same once the user has agreed',
    'SEND_COPY',
    undefined,
    { ...waiting, fallbackMoment, newMomentConfirmed: true },
  ],
  [
    'a part that an earlier version offered, with its pieces',
    'TAKE_BACK_COPY',
    { ...parked, target: { momentId: 7 } },
    { ...failed, partial: true },
  ],
  ['the same without them', 'ASK_USER', undefined, { ...waiting, partial: true }],
  ['a copy that is in its moment', 'FORGET', stopped, { ...waiting, attached: true }],
  ['a recording that was thrown away', 'DISCARD', { ...stopped, discardPending: true }, waiting],
])('%s: %s', (_, step, pieces, copy) => {
  // The casts hide missing fields: if nextStep comes to read another one, it is undefined in these
  // rows until a fixture sets it.
  const unsent = {
    pieces: pieces as SegmentedRecordingManifest | undefined,
    copy: copy as RecordingUploadRecoveryRecord | undefined,
  };
  expect(nextStep(unsent)).toBe(step);
});
