/*
 * Derives the progress display of a summary job from a run. A percentage supplied with the run
 * takes precedence, and otherwise the share is computed from processed amounts.
 */
import { clamp } from '#base/clamp.ts';
import { runStepLabel } from '#models/summary/progressView.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import type { SummaryJobProgress } from './jobProgress.ts';

/** Converts the progress of a run into a label and a percentage. */
export function progressFromRun({ run_id, status, progress }: SummaryRun): SummaryJobProgress {
  const { percent, completed_units, total_units } = progress;
  const stage = runStepLabel(progress.stage, progress.detail);
  // Compares with undefined because 0 is a valid percentage.
  if (percent !== undefined)
    return {
      run_id,
      stage,
      percent: clamp(percent, 0, 100),
      determinate: true,
      message: total_units > 0 ? `${completed_units}/${total_units}` : undefined,
    };
  // Durations count only when no byte total is known.
  const [done, total] =
    progress.total_bytes > 0
      ? [progress.processed_bytes, progress.total_bytes]
      : [progress.processed_duration_ms, progress.total_duration_ms];
  const isCompleted = status === 'completed';
  // Without a total there is nothing to divide by, so the status decides. A running job with 100
  // of 100 bytes gets 100 here, but is capped at 99 below.
  const share = total > 0 ? Math.round((done * 100) / total) : isCompleted ? 100 : 0;
  return {
    run_id,
    stage,
    percent: Math.min(isCompleted ? 100 : 99, share),
    determinate: total > 0 && done > 0,
  };
}
