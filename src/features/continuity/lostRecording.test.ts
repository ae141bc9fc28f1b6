/*
 * Checks which status `statusOf` gives a recording whose page was lost. Each row overrides fields
 * of a recording that is otherwise continuable. Rows with several changes show which condition
 * wins: for example, a refusal comes before a requested stop, and a stop before age.
 */
import { expect, test } from 'vitest';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { KeptRecording } from './device/keptRecording.ts';
import { type LostRecordingStatus, statusOf } from './lostRecording.ts';

/**
 * Only the presence of the hand-off counts, and only once the recording is stopping or was asked
 * to stop.
 */
const handedOff = { stopRecoveryHandOff: { at: 1, reason: 'stalled' } };
const inState = (state: RecordingState) => ({ snapshot: { state } });
/**
 * One hour beyond the 24 hours after which a recording is ended instead of continued.
 */
const aDayAgo = Date.now() - 25 * 3_600_000;

test.each<[LostRecordingStatus, string, object]>([
  ['continuable', 'was interrupted', {}],
  ['continuable', 'was paused', inState(RecordingState.PAUSED)],
  ['unconfirmed', 'began without a response', { generation: 0n }],
  ['unconfirmed', 'began a day ago without a response', { generation: 0n, startedAt: aDayAgo }],
  ['unconfirmed', 'never sent its start', { start: undefined }],
  [
    'continuable',
    'began a day ago and was just interrupted',
    { startedAt: aDayAgo, recordedAt: Date.now() },
  ],
  ['toEnd', 'was interrupted a day ago', { startedAt: aDayAgo }],
  ['toEnd', 'ends with its page', { endAfterPageLoss: true }],
  ['stopping', 'was stopped on this device', { stopRequested: true, startedAt: aDayAgo }],
  ['stopping', 'was stopped elsewhere', inState(RecordingState.STOPPING)],
  [
    'stopping',
    'has ended after a stop',
    { stopRequested: true, ...inState(RecordingState.STOPPED) },
  ],
  ['leftToService', 'can not be stopped here', { stopRequested: true, ...handedOff }],
  ['leftToService', 'has ended', { ...inState(RecordingState.STOPPED), startedAt: aDayAgo }],
  ['over', 'was refused', { recoveryBlocked: true, stopRequested: true }],
  ['over', 'is unknown to the service', { backendMissing: true }],
  ['over', 'has lost its moment', { orphanedMomentId: 7, ...inState(RecordingState.STOPPED) }],
])('is %s if the recording %s', (status, _, changes) => {
  // The zero positions add up to 0 ms of captured sound, so the age counts from `startedAt` unless
  // a later `recordedAt` is given. With `aDayAgo` alone it is 25 hours.
  const recording = {
    startedAt: Date.now(),
    generation: 1n,
    start: {},
    segment: { elapsedStartMs: 0n, mediaStartMs: 0n },
    cursor: { mediaEndMs: 0n },
    ...changes,
  };
  expect(statusOf(recording as KeptRecording)).toBe(status);
});
