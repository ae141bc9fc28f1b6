import { abortableDelay } from '#base/abortable.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { isNoSpeechFailure } from '#records/moments/noSpeech.ts';
import { isSettled, type Moment } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { readDetail } from '../store/readDetail.ts';
import { takeNewDetail } from '../store/takeDetail.ts';
import { detailHasTranscript } from './detailHasTranscript.ts';
import type { SummaryJobProgress } from './jobProgress.ts';
import { streamMomentProgress } from './momentStream.ts';
import { progressFromRun } from './runProgress.ts';

const readEvery = 2000;
/** What a moment still lacks after so many reads that found it ended will not come. */
const readsAfterEnd = 7;

/** The words that were heard stand in for the summary until there is one. */
export const reconcileRecordedMoment = (detail: MomentDetail, preview: string): MomentDetail =>
  preview && !detail.moment.summary?.trim()
    ? { ...detail, moment: { ...detail.moment, transcript_preview: preview } }
    : detail;

const isWhole = (detail: MomentDetail): boolean =>
  detail.recording !== undefined && detailHasTranscript(detail);

async function watch(
  store: MomentStoreAccess,
  momentId: number,
  preview: string,
  signal: AbortSignal,
): Promise<MomentDetail | undefined> {
  const { jobs } = store;
  let isStreaming = false;
  let ended = 0;

  const show = (progress: SummaryJobProgress) => {
    if (!signal.aborted) jobs.merge(momentId, progress);
  };

  function followStream({ summary_run_id: runId, processing_generation: generation }: Moment) {
    if (isStreaming || (!runId && generation === 0)) return;
    isStreaming = true;
    // Only its progress is of use: the reads find out how it ended.
    streamMomentProgress(momentId, show, signal, { runId, generation }).catch(() => {});
  }

  async function showRun({ summary_run_id: runId, processing_generation: generation }: Moment) {
    if (!runId) return;
    ended = 0;
    const run = await summaryRunsApi.getSummaryRun(runId).catch(() => undefined);
    if (run) show({ ...progressFromRun(run), generation });
  }

  for (;;) {
    try {
      const detail = reconcileRecordedMoment(await readDetail(momentId), preview);
      if (signal.aborted) return undefined;
      store.set((state) => takeNewDetail(state, detail));
      const { moment } = detail;
      followStream(moment);
      if (isNoSpeechFailure(moment)) return detail;
      if (isSettled(moment)) {
        if (isWhole(detail)) return detail;
        ended += 1;
        if (ended === readsAfterEnd) return undefined;
      } else await showRun(moment);
    } catch (failure) {
      if (!isRetryableError(failure)) return undefined;
    }
    await abortableDelay(readEvery, signal);
  }
}

/**
 * Follows a moment that a recording has just made, until it has its words and its sound. Gives nothing when one of them
 * does not come, or nobody needs the answer any more.
 */
export async function watchRecordedMoment(
  store: MomentStoreAccess,
  momentId: number,
  preview: string,
): Promise<MomentDetail | undefined> {
  const { watches, work, jobs } = store;
  const control = new AbortController();
  const found = await work.during(momentId, control, async (signal) => {
    watches.get(momentId)?.abort();
    watches.set(momentId, control);
    const endJob = jobs.begin(momentId);
    try {
      return await watch(store, momentId, preview, signal);
    } catch {
      return undefined;
    } finally {
      endJob();
    }
  });
  if (watches.get(momentId) === control) watches.delete(momentId);
  return found;
}
