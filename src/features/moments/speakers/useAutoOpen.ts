import { useEffect, useEffectEvent } from 'react';
import { claimSpeakerReviewAutoOpen } from './claimAutoOpen.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Offers a review that waits for the user. `offer` is told whether it may open: it does so once, wherever it is first. */
export function useAutoOpen(
  momentId: number,
  accountId: number | undefined,
  { reviewId, pending }: Pick<SpeakerReviewState, 'reviewId' | 'pending'>,
  offer: (isFirst: boolean) => void,
): void {
  const tell = useEffectEvent(offer);
  const isWaiting = pending > 0;
  useEffect(() => {
    if (isWaiting && accountId !== undefined)
      tell(claimSpeakerReviewAutoOpen(momentId, accountId, reviewId));
  }, [isWaiting, momentId, accountId, reviewId]);
}
