import { expect, test } from 'vitest';
import type { SummaryRun } from '#models/summary/run.ts';
import { isRecordedElsewhere } from './isRecordedElsewhere.ts';

const recordingRuns = { 7: {} as SummaryRun };
const begun = { stage: 'Processing', percent: 0, determinate: false };

test.each([
  ['runs on another device', 7, undefined, true],
  ['is followed here, too', 7, begun, true],
  ['has ended, and is written down', 7, { ...begun, determinate: true }, false],
  ['has ended, and is being sent', 7, { ...begun, waiting_for_recording_upload: true }, false],
  ['only waits for its turn', 8, undefined, false],
])('a recording that %s', (_, id, progress, expected) => {
  const store = { recordingRuns, summaryJobs: { [id]: progress } };
  expect(isRecordedElsewhere(store, { id, status: 'pending' })).toBe(expected);
});

test('what a colleague records is not said to be processed', () => {
  const store = { recordingRuns: {}, summaryJobs: { 7: begun } };
  const whose = { isColleagues: true };
  expect(isRecordedElsewhere(store, { id: 7, status: 'pending' }, whose)).toBe(true);
  expect(isRecordedElsewhere(store, { id: 7, status: 'processing' }, whose)).toBe(false);
});

test('a recording that has just ended here does not seem to go on elsewhere', () => {
  const store = { recordingRuns, summaryJobs: {} };
  expect(isRecordedElsewhere(store, { id: 7, status: 'pending' }, { isOwn: true })).toBe(false);
});
