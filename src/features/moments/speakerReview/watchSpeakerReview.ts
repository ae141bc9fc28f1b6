import { abortableDelay } from '#base/abortable.ts';
import { untilSeen } from '#base/untilSeen.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import { voiceprintReviewApi } from '#features/speakers/review/api.ts';
import {
  hasSameItems,
  isSameReview,
  type SpeakerReviewPrompt,
} from '#features/speakers/review/prompt.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isUnderWay } from '#models/moments/moment.ts';
import { errorCommonCode } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useMomentStore } from '../momentStore.ts';
import { pollDelay } from '../processing/pollDelay.ts';
import { knownMoment } from '../store/state.ts';
import { moveSpeakerReviewClaim } from './claimAutoOpen.ts';
import { speakerReviewEvents } from './reviewEvents.ts';

/**
 * The shortest delays between polls: `searchDelayMs` until the moment has a review, then `reviewedDelayMs`. `pollDelay`
 * increases them to up to two minutes.
 */
const searchDelayMs = 2000;
const reviewedDelayMs = 10_000;

/** Whether polling is pointless, because the service doesn't support reviews or doesn't know the moment. */
const isPointless = (failure: unknown): boolean =>
  ['COMMON_ERROR_CODE_NOT_FOUND', 'COMMON_ERROR_CODE_UNIMPLEMENTED'].includes(
    errorCommonCode(failure),
  );

function keepReview(review: SpeakerReviewPrompt): void {
  const { moment_id: momentId, review_id } = review;
  const state = useMomentStore.getState();
  const knownReview = state.speakerReviews[momentId];
  if (knownReview && knownReview.review_id === review_id && hasSameItems(knownReview, review))
    return;
  const isReplaced = knownReview !== undefined && !isSameReview(knownReview, review);
  const userId = getSignedInUserId();
  // A review that opened before it had an id must not open again under its id.
  if (knownReview && !isReplaced && review_id && userId)
    moveSpeakerReviewClaim(momentId, userId, review_id);
  state.setSpeakerReview(review);
  // The service has finished processing the moment, perhaps once more, but this page may not know that yet.
  const moment = knownMoment(state, momentId);
  if (isReplaced || (moment && isUnderWay(moment))) state.refreshMoment(momentId).catch(() => {});
}

/**
 * Keeps the speaker review of a moment up to date, both by polling and by events that the service pushes. Returns a
 * function that stops this. `onPolled` is called after each poll, even if it has failed.
 */
export function watchSpeakerReview(momentId: number, onPolled: () => void): () => void {
  const control = new AbortController();
  const { signal } = control;
  const isSameSession = sessionGuard();
  const begunAt = performance.now();
  const isWatching = () => !signal.aborted && isSameSession();

  function receive(review: SpeakerReviewPrompt | undefined): void {
    if (!isWatching()) return;
    if (!review) useMomentStore.getState().dismissSpeakerReview(momentId);
    else if (review.moment_id === momentId) keepReview(review);
  }

  /** Loads the review once. Returns the delay until the next poll. */
  async function pollOnce(): Promise<number | 'stop'> {
    try {
      const review = await voiceprintReviewApi.getMomentSpeakerReview(momentId, signal);
      receive(review);
      if (review) return pollDelay(begunAt, reviewedDelayMs);
      const moment = knownMoment(useMomentStore.getState(), momentId);
      return !moment || isUnderWay(moment) ? pollDelay(begunAt, searchDelayMs) : 'stop';
    } catch (failure) {
      if (!isPointless(failure)) return pollDelay(begunAt, searchDelayMs);
      // If the moment has been deleted elsewhere, its review can't be answered any more.
      const isAsked = momentId in useMomentStore.getState().speakerReviews;
      if (isAsked && (await isMomentGone(momentId))) receive(undefined);
      return 'stop';
    }
  }

  async function poll(): Promise<void> {
    while (isWatching()) {
      // Wait until the page is visible, because only then can the user answer.
      await untilSeen(signal);
      const delay = await pollOnce();
      if (isWatching()) onPolled();
      if (delay === 'stop') return;
      await abortableDelay(delay, signal);
    }
  }

  const handleReview = (event: Event) =>
    receive((event as CustomEvent<SpeakerReviewPrompt>).detail);
  speakerReviewEvents.addEventListener('ready', handleReview, { signal });
  // Ignore the error that the aborted delay throws when polling is stopped.
  poll().catch(() => {});
  return () => control.abort();
}
