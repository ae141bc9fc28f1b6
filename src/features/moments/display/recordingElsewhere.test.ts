/*
 * Checks which label a pending moment gets from its recording state and job progress, and when it
 * gets none.
 */
import { expect, test } from 'vitest';
import { recordingElsewhere } from './recordingElsewhere.ts';

const recordingStates = { 7: 'active', 9: 'paused' } as const;
const begun = { stage: 'Processing', percent: 0, determinate: false };
/**
 * Waiting for the upload hides the label of an active recording but not of a paused one, because
 * the paused phase is checked first.
 */
const awaitsUpload = { ...begun, waiting_for_recording_upload: true };
const recording = 'record.dockRecording';
const paused = 'microphone.paused';

test.each([
  ['has a running recording', 7, undefined, recording],
  ['has a running recording with progress', 7, begun, recording],
  ['is being transcribed', 7, { ...begun, determinate: true }, undefined],
  ['is being uploaded', 7, awaitsUpload, undefined],
  ['has a paused recording', 9, begun, paused],
  ['has a paused recording on a device that sleeps', 9, awaitsUpload, paused],
  ['waits for its processing', 8, undefined, undefined],
])('labels the recording of a moment that %s', (_, id, progress, expected) => {
  const store = { recordingStates, summaryJobs: { [id]: progress } };
  expect(recordingElsewhere(store, { id, status: 'pending' }, false)).toBe(expected);
});

test('does not report a recording that has just ended in this window', () => {
  // Moment 7 is active and without progress, so it would get the recording label if the last
  // argument were false.
  const store = { recordingStates, summaryJobs: {} };
  expect(recordingElsewhere(store, { id: 7, status: 'pending' }, true)).toBeUndefined();
});
