/*
 * Checks how progress reports are merged into a live summary, and what the user then sees. Reports
 * come in two kinds, one for the session and one for a run, and the tests build both from JSON
 * with small changes to a valid report. Most cases start from `reported`, which contains one of
 * each. The last table passes the time in as a number, so no clock has to be faked.
 */
import { expect, test } from 'vitest';
import {
  LiveSummaryProgressSchema,
  NativeLiveSummaryProgressSchema,
} from '#schema/agent/summary/v1/live_summary_progress_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '#models/liveSummary/model.ts';
import { liveSummaryPresentation } from './presentation.ts';
import {
  mergeLiveSummaryProgress,
  mergeNativeLiveSummaryProgress,
} from '#models/liveSummary/progress.ts';

/**
 * A fixed start, from which `at` counts in seconds, makes earlier and later reports independent of
 * the real time.
 */
const start = Date.UTC(2026, 0, 1);
const at = (seconds: number) => new Date(start + seconds * 1000).toISOString();
const state = (name: string) => `LIVE_SUMMARY_STATE_${name}`;

const session = (changes: object = {}) =>
  fromJson(LiveSummaryProgressSchema, {
    sessionId: 's',
    state: state('GENERATING'),
    receivedInputRevision: '9',
    processedInputRevision: '5',
    updatedAt: at(0),
    ...changes,
  });
const native = (changes: object = {}) =>
  fromJson(NativeLiveSummaryProgressSchema, {
    revision: '3',
    state: state('GENERATING'),
    acceptedInputSequence: '9',
    appliedInputSequence: '7',
    evaluatedInputSequence: '5',
    updatedAt: at(0),
    ...changes,
  });
/**
 * Its counts of 1 are lower than those of the normal report, which shows whether a failure may
 * overwrite them.
 */
const terminal = {
  state: state('FAILED'),
  receivedInputRevision: '1',
  processedInputRevision: '1',
  error: { metadata: { live_summary_terminal: 'true' } },
};

/**
 * The state before most tests: 9 inputs received and 5 processed in session `s`, and revision 3 of
 * the run `run`.
 */
const reported = mergeNativeLiveSummaryProgress(
  mergeLiveSummaryProgress(emptyLiveSummary, session()),
  native(),
  'run',
);

// Each row breaks one rule. The smaller revision has a later time, so only its count of 4 after 5
// can cause it to be ignored.
test.each([
  ['no state', { state: state('UNSPECIFIED') }],
  ['no session', { sessionId: '' }],
  ['no time', { updatedAt: undefined }],
  ['more processed than received', { processedInputRevision: '10' }],
  ['an earlier time', { updatedAt: at(-1) }],
  ['a smaller revision', { updatedAt: at(1), processedInputRevision: '4' }],
  ['an old failure', { ...terminal, updatedAt: at(-1) }],
])('ignores a session report with %s', (_, changes) => {
  // An ignored report must return the same object, not an equal copy.
  expect(mergeLiveSummaryProgress(reported, session(changes))).toBe(reported);
});

// The second report has a newer revision, but claims 8 evaluated inputs when only 7 are applied.
test.each([
  ['the same revision', {}],
  ['more evaluated than applied', { revision: '4', evaluatedInputSequence: '8' }],
])('ignores a run report with %s', (_, changes) => {
  expect(mergeNativeLiveSummaryProgress(reported, native(changes), 'run')).toBe(reported);
});

test('accepts any revision from another session or run', () => {
  // Counts of 0 would be a step back within session `s`. The run below likewise starts again at
  // revision 1 after 3.
  const other = mergeLiveSummaryProgress(
    reported,
    session({ sessionId: 't', receivedInputRevision: '0', processedInputRevision: '0' }),
  );
  expect(other.progress?.session_id).toBe('t');
  const run = mergeNativeLiveSummaryProgress(reported, native({ revision: '1' }), 'next');
  expect(run.nativeProgress?.revision).toBe('1');
});

test('keeps the progress after a final failure, and removes the report of the run', () => {
  const failed = mergeLiveSummaryProgress(reported, session(terminal));
  // The state comes from the failure, while the counts keep their earlier values instead of 1.
  expect(failed.progress).toMatchObject({
    state: 'failed',
    received_input_revision: 9,
    processed_input_revision: 5,
  });
  // The report of a run takes precedence when the state is shown. If it stayed, the summary would
  // still appear to be generating.
  expect(failed.nativeProgress).toBeUndefined();
});

test('keeps a summary marked as incomplete, whatever later reports say', () => {
  const incomplete = mergeLiveSummaryProgress(reported, session({ incomplete: true }));
  // This report does not mention the mark, and must not clear it.
  const later = mergeLiveSummaryProgress(incomplete, session({ updatedAt: at(1) }));
  expect(later).toMatchObject({ incomplete: true, progress: { incomplete: true } });
});

/**
 * 5 inputs are processed, so `5` leaves nothing to do and `6` leaves one input waiting.
 */
const waiting = (received: string) =>
  mergeLiveSummaryProgress(
    emptyLiveSummary,
    session({ state: state('WAITING'), receivedInputRevision: received }),
  );

// Exactly 15 seconds is still on time; the summary is late only after that. Once the recording has
// ended, even 60 seconds do not count as late. The label for a final summary gives way to the one
// for an incomplete summary.
test.each<[string, LiveSummaryModel, boolean, number, string, string[], string]>([
  ['on time', reported, true, 15, 'generating', ['Generating'], 'normal'],
  ['late', reported, true, 15.001, 'delayed', ['Delayed'], 'warning'],
  ['unfinished after the recording', reported, false, 60, 'generating', ['Generating'], 'normal'],
  ['waiting for speech', waiting('5'), true, 60, 'waiting', [], 'normal'],
  ['waiting with work to do', waiting('6'), true, 60, 'delayed', ['Delayed'], 'warning'],
  ['final', { ...emptyLiveSummary, final: true }, true, 0, 'unknown', ['Final'], 'normal'],
  [
    'final but incomplete',
    { ...emptyLiveSummary, final: true, incomplete: true },
    true,
    0,
    'unknown',
    ['Incomplete'],
    'warning',
  ],
])(
  'shows the right state for a summary that is %s',
  (_, model, live, seconds, activity, labels, tone) => {
    expect(liveSummaryPresentation(model, live, start + seconds * 1000)).toMatchObject({
      activity,
      labels: labels.map((label) => `record.liveSummary${label}`),
      tone,
    });
  },
);
