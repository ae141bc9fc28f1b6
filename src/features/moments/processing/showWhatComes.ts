import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { isSettled } from '#records/moments/moment.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { openDetail } from '../store/state.ts';
import { takeDetail } from '../store/takeDetail.ts';
import { followMoment, type MomentNews } from './followMoment.ts';
import { progressFromRun } from './runProgress.ts';

/** Follows a moment, and shows how far the service is with it. */
export async function* followShownMoment(
  store: MomentStoreAccess,
  momentId: number,
  signal: AbortSignal,
): AsyncGenerator<MomentNews> {
  const { get, set, jobs } = store;

  function showReview(review: SpeakerReviewPrompt): void {
    const known = get().speakerReviews[momentId];
    // It may have been told before, with its id.
    if (signal.aborted || (known && isSameReview(known, review))) return;
    set(({ speakerReviews }) => ({ speakerReviews: { ...speakerReviews, [momentId]: review } }));
  }

  const news = followMoment(momentId, {
    signal,
    known: openDetail(get(), momentId),
    onProgress: (progress) => jobs.merge(momentId, progress),
    onReview: showReview,
  });
  for await (const each of news) {
    const { summary_run_id: runId, processing_generation: generation } = each.detail.moment;
    if (each.missing === 'summary') {
      jobs.mark(momentId, runId, generation);
      if (each.run) jobs.merge(momentId, { ...progressFromRun(each.run), generation });
    }
    yield each;
  }
}

/** Shows what the service makes of a moment until no more can come. Gives the moment as it is then. */
export async function showWhatComes(
  store: MomentStoreAccess,
  momentId: number,
  signal: AbortSignal,
  take = takeDetail,
): Promise<MomentDetail | undefined> {
  const shown = openDetail(store.get(), momentId);
  const endJob = shown && isSettled(shown.moment) ? () => {} : store.jobs.begin(momentId);
  try {
    for await (const { detail, missing } of followShownMoment(store, momentId, signal)) {
      store.set((state) => take(state, detail));
      // Its sound may still be on the way, but there is something to read.
      if (missing !== 'summary') endJob();
      if (!missing) return detail;
    }
    return undefined;
  } finally {
    endJob();
  }
}
