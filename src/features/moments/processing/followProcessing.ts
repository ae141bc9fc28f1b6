import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { isSettled } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { applyMomentDetail } from '../store/applyMomentDetail.ts';
import { openDetail } from '../store/state.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { followMoment, type MomentUpdate } from './followMoment.ts';
import { progressFromRun } from './runProgress.ts';

/** Stores the progress of the run, and whether its recording is running or paused. */
function showRun({ set, jobs }: MomentStoreHandle, { detail, run }: MomentUpdate): void {
  const { id, summary_run_id: runId, processing_generation: generation } = detail.moment;
  jobs.mark(id, runId, generation);
  if (run) jobs.merge(id, { ...progressFromRun(run), generation });
  const state = run?.recording?.state;
  if (state)
    set(({ recordingStates }) => ({ recordingStates: { ...recordingStates, [id]: state } }));
}

/** Follows the processing of a moment, and stores its progress for the page. */
export async function* followShownMoment(
  store: MomentStoreHandle,
  momentId: number,
  signal: AbortSignal,
): AsyncGenerator<MomentUpdate> {
  const { get, set, jobs } = store;
  const shown = () => openDetail(get(), momentId);
  const first = shown();
  let endJob = first && isSettled(first.moment) ? undefined : jobs.begin(momentId);

  function showReview(review: SpeakerReviewPrompt): void {
    const knownReview = get().speakerReviews[momentId];
    // Keep a review that the store already has, because this one has no id yet.
    if (signal.aborted || (knownReview && isSameReview(knownReview, review))) return;
    set(({ speakerReviews }) => ({ speakerReviews: { ...speakerReviews, [momentId]: review } }));
  }

  const updates = followMoment(momentId, {
    signal,
    shown,
    onProgress: (progress) => jobs.merge(momentId, progress),
    onReview: showReview,
  });
  try {
    for await (const update of updates) {
      const isUnderWay = update.missing === 'summary';
      if (isUnderWay) {
        // Show the progress again if another device has restarted the processing.
        endJob ??= jobs.begin(momentId);
        showRun(store, update);
      }
      yield update;
      if (isUnderWay) continue;
      // The caller has shown the summary, so hide the progress, even if the recording is still missing.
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
