import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { claimSpeakerReviewAutoOpen, hasOpenedByItself } from './claimAutoOpen.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

interface AutoOpening {
  momentId: number;
  /** Undefined if nobody is signed in. */
  userId: number | undefined;
  /** Whether the page is ready for the review. */
  mayOpen: boolean;
  review: Pick<SpeakerReviewState, 'reviewId' | 'candidates' | 'pending' | 'isReady'>;
}

/**
 * Opens a pending review once per user, when no other dialog is open and the user isn't typing. `isOpen` is undefined
 * until the review has been opened, closed or found to have opened before.
 */
export function useAutoOpen({ momentId, userId, mayOpen, review }: AutoOpening) {
  const { reviewId, candidates, pending, isReady } = review;
  const question = `${momentId}:${reviewId}`;
  const [offered, setOffered] = useState<string>();
  const [isOpen, setOpen] = useState<boolean>();
  const mayAsk = mayOpen && userId !== undefined;
  const isWaiting = pending > 0 && isReady && mayAsk && offered !== question;
  const isShown = isOpen === true && candidates.length > 0;
  // An open review keeps its turn, so that no other dialog opens by itself.
  const isOffered = useDialogTurn(isWaiting || isShown) && isWaiting;
  const offer = useEffectEvent(() => {
    setOffered(question);
    const isFirst = claimSpeakerReviewAutoOpen(momentId, userId, reviewId);
    // An open review stays open when its id arrives or a new review replaces it.
    setOpen((open) => open || isFirst);
  });
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- set earlier, it would let another dialog open first
    if (isOffered) offer();
  }, [isOffered, question]);
  const isNew = useMemo(
    () => mayAsk && !hasOpenedByItself(momentId, userId, reviewId),
    [momentId, mayAsk, userId, reviewId],
  );
  return {
    isOpen,
    setOpen,
    /** Whether the review is new and will open by itself. */
    isExpected: isNew && pending > 0,
  };
}
