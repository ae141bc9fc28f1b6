import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { claimSpeakerReviewAutoOpen, hasOpenedByItself } from './claimAutoOpen.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

interface AutoOpening {
  momentId: number;
  accountId: number | undefined;
  review: Pick<SpeakerReviewState, 'reviewId' | 'pending' | 'isReady'>;
  isOpen: boolean;
  /** Called when the review can open. `isFirst` is false if the review has opened automatically before. */
  offer: (isFirst: boolean) => void;
}

/**
 * Offers a pending review when no other dialog is open and the user isn't typing. Returns whether there is a new review
 * to offer.
 */
export function useAutoOpen({ momentId, accountId, review, isOpen, offer }: AutoOpening): boolean {
  const { reviewId, pending, isReady } = review;
  const question = `${momentId}:${reviewId}`;
  const [offered, setOffered] = useState<string>();
  const isKnown = isReady && accountId !== undefined;
  const isWaiting = pending > 0 && isKnown && offered !== question;
  const isOffered = useDialogTurn(isWaiting || isOpen) && isWaiting;
  const offerNow = useEffectEvent(() => {
    setOffered(question);
    offer(claimSpeakerReviewAutoOpen(momentId, accountId, reviewId));
  });
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- set earlier, it would let another window take the turn
    if (isOffered) offerNow();
  }, [isOffered, question]);
  const isNew = useMemo(
    () => accountId !== undefined && !hasOpenedByItself(momentId, accountId, reviewId),
    [momentId, accountId, reviewId],
  );
  return isNew && pending > 0;
}
