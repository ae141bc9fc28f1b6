import { useEffect, useEffectEvent, useState } from 'react';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { claimSpeakerReviewAutoOpen } from './claimAutoOpen.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

interface AutoOpening {
  momentId: number;
  accountId: number | undefined;
  review: Pick<SpeakerReviewState, 'reviewId' | 'pending' | 'isReady'>;
  isOpen: boolean;
  /** Is told whether the review may open: it does so once, wherever it is first. */
  offer: (isFirst: boolean) => void;
}

/** Offers a review that waits for the user, as soon as it interrupts nobody. */
export function useAutoOpen({ momentId, accountId, review, isOpen, offer }: AutoOpening): void {
  const { reviewId, pending, isReady } = review;
  const question = `${momentId}:${reviewId}`;
  const [offered, setOffered] = useState<string>();
  const isKnown = isReady && accountId !== undefined;
  const isWaiting = pending > 0 && isKnown && offered !== question;
  const mayOpen = useDialogTurn(isWaiting || isOpen);
  if (isWaiting && mayOpen) setOffered(question);
  const offerNow = useEffectEvent(() =>
    offer(claimSpeakerReviewAutoOpen(momentId, accountId, reviewId)),
  );
  useEffect(() => {
    if (offered !== undefined) offerNow();
  }, [offered]);
}
