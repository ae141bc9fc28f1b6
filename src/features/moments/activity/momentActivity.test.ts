/*
 * Checks the order in which `momentActivity` weighs its sources: this window's own recording, the
 * recording that the service lists, the progress in the store and the status of the moment. A case
 * names just the facts that matter to it, and the test builds a small store for moment 7 from
 * them.
 */
import { expect, test } from 'vitest';
import { type MomentActivity, momentActivity, type OwnRecording } from './momentActivity.ts';
import type { SummaryJobProgress } from '../processing/jobProgress.ts';
import type { MomentStatus } from '#models/moments/moment.ts';

const begun = { stage: 'Processing', percent: 0, determinate: false };
/**
 * Determinate progress proves that the recording has ended, so a recording that is still listed as
 * active gives `processing`.
 */
const transcribing = { ...begun, determinate: true };
/**
 * With an active recording this gives `processing`, but with a paused one the pause wins.
 */
const awaitsUpload = { ...begun, waiting_for_recording_upload: true };

interface Case {
  what: string;
  expected: MomentActivity;
  status?: MomentStatus;
  /** The state of the recording that the service lists. */
  listed?: 'active' | 'paused';
  /** The progress in the store. A key with the value `undefined` means that there is no progress yet. */
  progress?: SummaryJobProgress;
  own?: OwnRecording;
}

test.each<Case>([
  { what: 'has a running recording', expected: 'recordingElsewhere', listed: 'active' },
  {
    what: 'has a running recording with progress',
    expected: 'recordingElsewhere',
    listed: 'active',
    progress: begun,
  },
  {
    what: 'is being transcribed',
    expected: 'processing',
    listed: 'active',
    progress: transcribing,
  },
  { what: 'is being uploaded', expected: 'processing', listed: 'active', progress: awaitsUpload },
  { what: 'has a paused recording', expected: 'pausedElsewhere', listed: 'paused' },
  {
    what: 'has a paused recording on a device that sleeps',
    expected: 'pausedElsewhere',
    listed: 'paused',
    progress: awaitsUpload,
  },
  {
    what: 'is being recorded in this window',
    expected: 'recordingHere',
    listed: 'active',
    own: 'running',
  },
  {
    what: 'has a recording that has just ended in this window',
    expected: 'waiting',
    listed: 'active',
    own: 'held',
  },
  { what: 'waits for its processing', expected: 'waiting' },
  { what: 'is processed without progress', expected: 'processing', progress: undefined },
  {
    what: 'is processed by another device',
    expected: 'processing',
    status: 'processing',
    listed: 'active',
  },
  {
    what: 'gets a new summary',
    expected: 'processing',
    status: 'done',
    progress: undefined,
  },
  { what: 'is done', expected: 'none', status: 'done', listed: 'active' },
])('the activity of a moment that $what is $expected', ({ expected, ...given }) => {
  // The status defaults to `pending`, the one status in which a listed recording counts.
  const { status = 'pending', listed, own } = given;
  const store = {
    recordingStates: { 7: listed },
    summaryJobs: 'progress' in given ? { 7: given.progress } : {},
  };
  // For example, `{ progress: undefined }` becomes `{ 7: undefined }` and gives `processing`,
  // while a case without the key gets an empty `summaryJobs` and gives `waiting`.
  expect(momentActivity({ id: 7, status }, store, own)).toBe(expected);
});
