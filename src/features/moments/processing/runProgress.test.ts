/*
 * Checks the percentage that progressFromRun derives from a run, and whether it counts as
 * determinate.
 */
import { expect, test } from 'vitest';
import { type SummaryRun, type SummaryRunStatus } from '#models/summary/run.ts';
import { progressFromRun } from './runProgress.ts';

/**
 * All amounts default to zero and percent is absent, so each row sets only the values that decide
 * its result.
 */
const runOf = (
  status: SummaryRunStatus,
  progress: Partial<SummaryRun['progress']>,
): SummaryRun => ({
  run_id: 'run',
  status,
  document_revision: 0,
  speaker_map_revision: '0',
  output_languages: [],
  progress: {
    stage: 'transcribing',
    detail: 'unspecified',
    processed_duration_ms: 0,
    total_duration_ms: 0,
    processed_bytes: 0,
    total_bytes: 0,
    completed_units: 0,
    total_units: 0,
    ...progress,
  },
});

// The rows cover clamping (130 becomes 100), bytes, the cap of 99 while running, rounding (1 of 3
// gives 33), a total with nothing processed yet, and completion without any amounts.
test.each<[SummaryRunStatus, Partial<SummaryRun['progress']>, number, boolean]>([
  ['running', { percent: 130 }, 100, true],
  ['running', { processed_bytes: 50, total_bytes: 100 }, 50, true],
  ['running', { processed_bytes: 100, total_bytes: 100 }, 99, true],
  ['running', { processed_duration_ms: 1, total_duration_ms: 3 }, 33, true],
  ['running', { total_bytes: 100 }, 0, false],
  ['completed', {}, 100, false],
])('a run that is %s with %j shows %i percent', (status, progress, percent, determinate) => {
  expect(progressFromRun(runOf(status, progress))).toMatchObject({ percent, determinate });
});
