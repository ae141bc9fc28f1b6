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
  const known = jobs[momentId];
  if (!runId) return momentId in jobs ? jobs : { ...jobs, [momentId]: undefined };
  const floor = Math.max(known?.generation ?? 0, known?.generation_floor ?? 0);
  if (generation !== undefined && generation < floor) return jobs;
  if (!known || (known.run_id && known.run_id !== runId)) {
    const begun = { stage: '', percent: 0, determinate: false };
    const generation_floor = floor || undefined;
    return { ...jobs, [momentId]: { ...begun, run_id: runId, generation, generation_floor } };
  }
  const next = generation ?? known.generation;
  if (known.run_id === runId && known.generation === next) return jobs;
  return { ...jobs, [momentId]: { ...known, run_id: runId, generation: next } };
}

/** Returns the newer of two progress reports. The percentage never decreases within a run. */
function newerProgress(known: SummaryJobProgress, news: SummaryJobProgress): SummaryJobProgress {
  const knownGeneration = known.generation || known.generation_floor || 0;
  const generation = news.generation ?? 0;
  if (generation > 0 && generation < knownGeneration) return known;
  if (known.run_id && news.run_id && known.run_id !== news.run_id)
    return knownGeneration > 0 && generation > knownGeneration ? news : known;

  const { sequence } = news;
  const isRepeat = (sequence ?? Infinity) <= (known.sequence ?? -Infinity);
  // Ignore polled progress during the upload of the recording, because only the stream reports the end of the upload.
  const isBlind = known.waiting_for_recording_upload && sequence === undefined;
  if (isRepeat || isBlind) return known;

  const goesBack = !news.determinate || news.percent < known.percent;
  const keeps = known.determinate && goesBack && !news.waiting_for_recording_upload;
  return {
    ...(keeps ? known : news),
    run_id: news.run_id ?? known.run_id,
    generation: news.generation ?? known.generation,
    generation_floor: known.generation_floor,
    sequence: sequence ?? known.sequence,
  };
}

/** Stores the progress of a moment, unless the moment is no longer being processed. */
export function mergeJobProgress(
  jobs: SummaryJobs,
  momentId: number,
  news: SummaryJobProgress,
): SummaryJobs {
  if (!(momentId in jobs)) return jobs;
  const known = jobs[momentId];
  const next = known ? newerProgress(known, news) : news;
  return next === known ? jobs : { ...jobs, [momentId]: next };
}
