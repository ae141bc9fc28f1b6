/*
 * Checks when a pending moment counts as being recorded in another place, by combining runs, job
 * progress and the two ownership flags.
 */
import { expect, test } from 'vitest';
import type { SummaryRun } from '#models/summary/run.ts';
import { isRecordedElsewhere } from './isRecordedElsewhere.ts';

/**
 * The run can be an empty object, because only the presence of its key is checked.
 */
const recordingRuns = { 7: {} as SummaryRun };
const begun = { stage: 'Processing', percent: 0, determinate: false };

test.each([
  ['has a running recording', 7, undefined, true],
  ['has a running recording with progress', 7, begun, true],
  ['is being transcribed', 7, { ...begun, determinate: true }, false],
  ['is being uploaded', 7, { ...begun, waiting_for_recording_upload: true }, false],
  ['waits for its processing', 8, undefined, false],
])('detects whether another device records a moment that %s', (_, id, progress, expected) => {
  const store = { recordingRuns, summaryJobs: { [id]: progress } };
  expect(isRecordedElsewhere(store, { id, status: 'pending' })).toBe(expected);
});

test('treats a colleague’s moment as being recorded only while it is pending', () => {
  const store = { recordingRuns: {}, summaryJobs: { 7: begun } };
  // `recordingRuns` is empty here, so the flag alone makes the moment count as running, and the
  // status decides the result.
  const whose = { isColleagues: true };
  expect(isRecordedElsewhere(store, { id: 7, status: 'pending' }, whose)).toBe(true);
  expect(isRecordedElsewhere(store, { id: 7, status: 'processing' }, whose)).toBe(false);
});

test('does not report a recording that has just ended in this window', () => {
  // The run is still in the store and the status still pending, so `isOwn` alone turns the result
  // to false.
  const store = { recordingRuns, summaryJobs: {} };
  expect(isRecordedElsewhere(store, { id: 7, status: 'pending' }, { isOwn: true })).toBe(false);
});
