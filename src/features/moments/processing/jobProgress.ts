import type { SummaryProgressView } from '#models/summary/progressView.ts';

/** The progress of a moment's processing. The other fields show which of two progress reports is newer. */
export interface SummaryJobProgress extends SummaryProgressView {
  run_id?: string;
  /** The moment's processing generation when the run was started. */
  generation?: number;
  /** The generation at which this run replaced another run. Progress of an earlier generation is outdated. */
  generation_floor?: number;
  /** The position in the event stream. Undefined if the progress was polled. */
  sequence?: number;
}

/**
 * The progress of each moment that is being processed. A moment without progress has a key with the value `undefined`.
 */
export type SummaryJobs = Record<number, SummaryJobProgress | undefined>;

/** Marks a moment as being processed, and stores the id of its run if that is known. */
export function markSummaryJob(
  jobs: SummaryJobs,
  momentId: number,
  runId?: string,
  generation?: number,
): SummaryJobs {
  if (!runId) return momentId in jobs ? jobs : { ...jobs, [momentId]: undefined };
  const progress = jobs[momentId];
  const newestGeneration = Math.max(progress?.generation ?? 0, progress?.generation_floor ?? 0);
  if (generation !== undefined && generation < newestGeneration) return jobs;

  if (!progress || (progress.run_id && progress.run_id !== runId)) {
    const begun = { stage: '', percent: 0, determinate: false };
    const generation_floor = newestGeneration || undefined;
    return { ...jobs, [momentId]: { ...begun, run_id: runId, generation, generation_floor } };
  }
  const nextGeneration = generation ?? progress.generation;
  if (progress.run_id === runId && progress.generation === nextGeneration) return jobs;
  return { ...jobs, [momentId]: { ...progress, run_id: runId, generation: nextGeneration } };
}

/** Returns the newer of two progress reports. The percentage never decreases within a run. */
function newerProgress(shown: SummaryJobProgress, next: SummaryJobProgress): SummaryJobProgress {
  const shownGeneration = shown.generation || shown.generation_floor || 0;
  const nextGeneration = next.generation ?? 0;
  if (nextGeneration > 0 && nextGeneration < shownGeneration) return shown;
  if (shown.run_id && next.run_id && shown.run_id !== next.run_id)
    return shownGeneration > 0 && nextGeneration > shownGeneration ? next : shown;

  const isRepeated = (next.sequence ?? Infinity) <= (shown.sequence ?? -Infinity);
  // Ignore polled progress during the upload of the recording, because only the stream reports the end of the upload.
  const isPolledDuringUpload = shown.waiting_for_recording_upload && next.sequence === undefined;
  if (isRepeated || isPolledDuringUpload) return shown;

  const lowersPercentage = shown.determinate && (!next.determinate || next.percent < shown.percent);
  return {
    ...(lowersPercentage && !next.waiting_for_recording_upload ? shown : next),
    run_id: next.run_id ?? shown.run_id,
    generation: next.generation ?? shown.generation,
    generation_floor: shown.generation_floor,
    sequence: next.sequence ?? shown.sequence,
  };
}

/** Stores the progress of a moment, unless the moment is no longer being processed. */
export function mergeJobProgress(
  jobs: SummaryJobs,
  momentId: number,
  next: SummaryJobProgress,
): SummaryJobs {
  if (!(momentId in jobs)) return jobs;
  const shown = jobs[momentId];
  const newest = shown ? newerProgress(shown, next) : next;
  return newest === shown ? jobs : { ...jobs, [momentId]: newest };
}
