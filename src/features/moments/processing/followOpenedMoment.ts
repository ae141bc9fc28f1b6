/*
 * Picks up the processing of a moment when its page opens. The run id and the status decide the
 * path: a moment without a run goes to `watchRecordedMoment` or has its idle job cleared, and one
 * with a run goes through `followToEnd`. That function follows the stream, then reads until it has
 * a settled result, and stores the final detail unless `signal` has been aborted.
 */
import type { SummaryRun } from '#records/summary/run.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { isNoSpeechFailure } from '#records/moments/noSpeech.ts';
import { isSettled } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { readDetail } from '../store/readDetail.ts';
import { takeDetail } from '../store/takeDetail.ts';
import { watchRecordingArrival, watchTranscriptArrival } from './arrivals.ts';
import { followByReading, followByStream } from './followProcessing.ts';
import { fetchSummaryRunWithRetry, isTerminalRun } from './followRun.ts';
import { missingSummaryReason } from './missingSummaryReason.ts';
import { watchRecordedMoment } from './watchRecordedMoment.ts';

async function readRun(runId: string, signal: AbortSignal): Promise<SummaryRun | undefined> {
  try {
    return await fetchSummaryRunWithRetry(runId, { signal });
  } catch (failure) {
    // A run that doesn't exist is an ordinary result here, while other failures reach the caller.
    if (isNotFoundError(failure)) return undefined;
    throw failure;
  }
}

async function followToEnd(
  store: MomentStoreAccess,
  { moment: { id, processing_generation: generation } }: MomentDetail,
  run: SummaryRun,
  signal: AbortSignal,
): Promise<void> {
  const hint = async () => ({ runId: run.run_id, generation });
  // A run that has already ended has nothing left to stream, so only the reading remains.
  const followed = isTerminalRun(run) ? run : await followByStream(store, id, run, hint, signal);
  const settled = await followByReading(store, id, followed, signal);
  if (!settled) return;
  // If this last read fails, the detail from the previous step is shown instead.
  const detail = await readDetail(id).catch(() => settled.detail);
  if (signal.aborted) return;
  const { moment } = detail;
  // A failure for lack of speech sets `error` to undefined explicitly. For a moment that hasn't
  // failed, this part adds no `error` at all.
  store.set((state) => ({
    ...takeDetail(state, detail),
    ...(moment.status === 'failed' && {
      error: isNoSpeechFailure(moment) ? undefined : missingSummaryReason(moment, settled.run),
    }),
  }));
}

/** Follows a moment that was opened before its summary was ready. Fails where its run cannot be read. */
export async function followOpenedMoment(
  store: MomentStoreAccess,
  detail: MomentDetail,
  signal: AbortSignal,
): Promise<void> {
  const { id, status, summary_run_id: runId, transcript_preview = '' } = detail.moment;
  if (!runId && (status === 'processing' || status === 'pending')) {
    await watchRecordedMoment(store, id, transcript_preview);
    return;
  }
  const run = runId ? await readRun(runId, signal) : undefined;
  if (signal.aborted) return;
  if (!run) {
    store.jobs.clearIdle(id);
    return;
  }
  // A settled moment gets its final detail without a job or arrival watchers.
  if (isSettled(detail.moment)) {
    await followToEnd(store, detail, run, signal);
    return;
  }
  const endJob = store.jobs.begin(id);
  // Neither watcher is awaited, so a late transcript or recording doesn't keep the job open. Both
  // handle their own failures.
  void watchTranscriptArrival(store, id, signal);
  void watchRecordingArrival(store, id, signal);
  try {
    await followToEnd(store, detail, run, signal);
  } finally {
    endJob();
  }
}
