import { isSameReview } from '#features/speakers/review/prompt.ts';
import type { SummaryRun } from '#records/summary/run.ts';
import { momentsApi } from '#records/moments/api.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { openDetail } from '../store/state.ts';
import { followRunToDetail, isTerminalRun } from './followRun.ts';
import { type MomentStreamHint, streamMomentProgress } from './momentStream.ts';
import { progressFromRun } from './runProgress.ts';

/**
 * Shows the progress that the stream of a moment tells. Gives the run as the stream left it: ended, replaced, or as it
 * was when the stream was lost, for then the run itself can still be read.
 */
export async function followByStream(
  store: MomentStoreAccess,
  momentId: number,
  run: SummaryRun,
  hint: () => Promise<MomentStreamHint>,
  signal: AbortSignal,
): Promise<SummaryRun> {
  try {
    const outcome = await streamMomentProgress(
      momentId,
      (progress) => store.jobs.merge(momentId, progress),
      signal,
      await hint(),
    );
    const { run_id = run.run_id } = outcome;
    if (outcome.status === 'failed')
      return { ...run, run_id, status: 'failed', error: outcome.error };
    const { speaker_review: review } = outcome;
    const known = store.get().speakerReviews[momentId];
    // It may have been told before, with its id.
    const isNew = review && !(known && isSameReview(known, review));
    if (isNew && !signal.aborted)
      store.set(({ speakerReviews }) => ({
        speakerReviews: { ...speakerReviews, [momentId]: review },
      }));
    return { ...run, run_id };
  } catch {
    return run;
  }
}

/** Reads the run and its moment until both have ended. The service may replace the run meanwhile. */
export const followByReading = (
  { get, jobs }: MomentStoreAccess,
  momentId: number,
  run: SummaryRun,
  signal: AbortSignal,
  onTerminal?: (run: SummaryRun) => void,
) =>
  followRunToDetail(momentId, run, {
    signal,
    refreshInitial: true,
    initialDetail: openDetail(get(), momentId),
    onTerminal,
    onUpdate(current) {
      if (!isTerminalRun(current)) jobs.merge(momentId, progressFromRun(current));
    },
    async resolveRunId() {
      const { summary_run_id, processing_generation } = (await momentsApi.getMoment(momentId))
        .moment;
      if (signal.aborted || !summary_run_id) return undefined;
      jobs.mark(momentId, summary_run_id, processing_generation);
      return summary_run_id;
    },
  });
