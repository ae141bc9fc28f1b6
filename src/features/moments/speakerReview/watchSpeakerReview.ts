import { abortableDelay } from '#base/abortable.ts';
import { untilSeen } from '#base/untilSeen.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import { useMomentStore } from '../momentStore.ts';
import { knownMoment } from '../store/state.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isUnderWay } from '#models/moments/moment.ts';
import { errorCommonCode } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { voiceprintReviewApi } from '#features/speakers/review/api.ts';
import { moveSpeakerReviewClaim } from './claimAutoOpen.ts';
import {
  hasSameItems,
  isSameReview,
  type SpeakerReviewPrompt,
} from '#features/speakers/review/prompt.ts';
import { delayOfLook } from '../processing/delayOfLook.ts';
import { speakerReviewEvents } from './reviewEvents.ts';

/** How soon the service is asked again while there is no review yet, and while there is one. */
const searchDelayMs = 2000;
const watchDelay = 10_000;

/** Whether the service has no reviews, or none of this moment. */
const isUseless = (failure: unknown): boolean =>
  ['COMMON_ERROR_CODE_NOT_FOUND', 'COMMON_ERROR_CODE_UNIMPLEMENTED'].includes(
    errorCommonCode(failure),
  );

function keepReview(review: SpeakerReviewPrompt): void {
  const { moment_id: momentId, review_id } = review;
  const { speakerReviews, setSpeakerReview, refreshMoment } = useMomentStore.getState();
  const known = speakerReviews[momentId];
  if (known && known.review_id === review_id && hasSameItems(known, review)) return;
  const userId = getSignedInUserId();
  if (known && review_id && userId && isSameReview(known, review))
    moveSpeakerReviewClaim(momentId, userId, review_id);
  setSpeakerReview(review);
  if (known?.review_id !== review_id) refreshMoment(momentId).catch(() => {});
}

/** Keeps what the service asks about the speakers of a moment, as it is told and as it is found. Gives the end of it. */
export function watchSpeakerReview(momentId: number): () => void {
  const control = new AbortController();
  const { signal } = control;
  const isSameSession = sessionGuard();
  const begunAt = performance.now();
  const isWatching = () => !signal.aborted && isSameSession();

  function take(review?: SpeakerReviewPrompt): void {
    if (!isWatching()) return;
    if (!review) useMomentStore.getState().dismissSpeakerReview(momentId);
    else if (review.moment_id === momentId) keepReview(review);
  }

  /** Gives the delay until the next look, or nothing when there is no reason for one. */
  async function look(): Promise<number | undefined> {
    try {
      const review = await voiceprintReviewApi.getMomentSpeakerReview(momentId, signal);
      take(review);
      if (review) return delayOfLook(begunAt, watchDelay);
      const moment = knownMoment(useMomentStore.getState(), momentId);
      return !moment || isUnderWay(moment) ? delayOfLook(begunAt, searchDelayMs) : undefined;
    } catch (failure) {
      if (!isUseless(failure)) return delayOfLook(begunAt, searchDelayMs);
      // Nobody can answer a question about a recording that was deleted elsewhere.
      const isAsked = momentId in useMomentStore.getState().speakerReviews;
      if (isAsked && (await isMomentGone(momentId))) take();
      return undefined;
    }
  }

  async function poll(): Promise<void> {
    while (isWatching()) {
      // Nobody can answer a question that nobody sees.
      await untilSeen(signal);
      const delay = await look();
      if (delay === undefined) return;
      await abortableDelay(delay, signal);
    }
  }

  const hear = (event: Event) => take((event as CustomEvent<SpeakerReviewPrompt>).detail);
  speakerReviewEvents.addEventListener('ready', hear, { signal });
  // Whoever ends the watch interrupts a wait.
  poll().catch(() => {});
  return () => control.abort();
}
