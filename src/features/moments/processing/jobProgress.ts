import type { SummaryProgressView } from '#models/summary/progressView.ts';

/** How far the processing of a moment is, and what tells older news from newer. */
export interface SummaryJobProgress extends SummaryProgressView {
  run_id?: string;
  /** The moment's processing generation of that run. */
  generation?: number;
  /** What was known when this run replaced another: news of an earlier generation is old. */
  generation_floor?: number;
  /** The place in the moment's stream, for progress that came from there. */
  sequence?: number;
}

/** The moments that are being processed. One without progress has a key all the same. */
export type SummaryJobs = Record<number, SummaryJobProgress | undefined>;

/** Notes that a moment is being processed, and by which run if that is known. */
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

/** The progress after some news; the same when the news is old. It never goes back. */
function newerProgress(known: SummaryJobProgress, news: SummaryJobProgress): SummaryJobProgress {
  const knownGeneration = known.generation || known.generation_floor || 0;
  const generation = news.generation ?? 0;
  if (generation > 0 && generation < knownGeneration) return known;
  if (known.run_id && news.run_id && known.run_id !== news.run_id)
    return knownGeneration > 0 && generation > knownGeneration ? news : known;

  const { sequence } = news;
  const isRepeat = (sequence ?? Infinity) <= (known.sequence ?? -Infinity);
  // Only the stream knows that the recording has arrived.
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

/** Takes the progress of a moment that is being processed. That of any other is late, and dropped. */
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
