import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { isSettled } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { openDetail } from '../store/state.ts';
import { applyMomentDetail } from '../store/applyMomentDetail.ts';
import { followMoment, type MomentNews } from './followMoment.ts';
import { progressFromRun } from './runProgress.ts';

/** Follows the processing of a moment, and stores its progress for the page. */
export async function* followShownMoment(
  store: MomentStoreHandle,
  momentId: number,
  signal: AbortSignal,
): AsyncGenerator<MomentNews> {
  const { get, set, jobs } = store;
  const first = openDetail(get(), momentId);
  let endJob = first && isSettled(first.moment) ? undefined : jobs.begin(momentId);

  function showReview(review: SpeakerReviewPrompt): void {
    const known = get().speakerReviews[momentId];
    // Keep a review that the store already has, because this one has no id yet.
    if (signal.aborted || (known && isSameReview(known, review))) return;
    set(({ speakerReviews }) => ({ speakerReviews: { ...speakerReviews, [momentId]: review } }));
  }

  const news = followMoment(momentId, {
    signal,
    shown: () => openDetail(get(), momentId),
    onProgress: (progress) => jobs.merge(momentId, progress),
    onReview: showReview,
  });
  try {
    for await (const each of news) {
      const { summary_run_id: runId, processing_generation: generation } = each.detail.moment;
      const isUnderWay = each.missing === 'summary';
      if (isUnderWay) {
        // Show the progress again if another device has restarted the processing.
        endJob ??= jobs.begin(momentId);
        jobs.mark(momentId, runId, generation);
        if (each.run) jobs.merge(momentId, { ...progressFromRun(each.run), generation });
        const state = each.run?.recording?.state;
        if (state)
          set(({ recordingStates }) => ({
            recordingStates: { ...recordingStates, [momentId]: state },
          }));
      }
      yield each;
      if (isUnderWay) continue;
      // Hide the progress when the summary is ready, even if the recording is still missing.
      endJob?.();
      endJob = undefined;
    }
  } finally {
    endJob?.();
  }
}

/**
 * Follows the processing of a moment, and shows each new state. Resolves to the moment once no part of it is missing.
 */
export async function followProcessing(
  store: MomentStoreHandle,
  momentId: number,
  signal: AbortSignal,
  take = applyMomentDetail,
): Promise<MomentDetail | undefined> {
  for await (const { detail, missing } of followShownMoment(store, momentId, signal)) {
    store.set((state) => take(state, detail));
    if (!missing) return detail;
  }
  return undefined;
}
