import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { claimSpeakerReviewAutoOpen, hasOpenedByItself } from './claimAutoOpen.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

interface AutoOpening {
  momentId: number;
  /** Undefined as long as the review should not open by itself. */
  accountId: number | undefined;
  review: Pick<SpeakerReviewState, 'reviewId' | 'candidates' | 'pending' | 'isReady'>;
}

/**
 * Opens a pending review once per user, when no other dialog is open and the user isn't typing. `isOpen` is undefined
 * until the review has been opened, closed or found to have opened before.
 */
export function useAutoOpen({ momentId, accountId, review }: AutoOpening) {
  const { reviewId, candidates, pending, isReady } = review;
  const question = `${momentId}:${reviewId}`;
  const [offered, setOffered] = useState<string>();
  const [isOpen, setOpen] = useState<boolean>();
  const isWaiting = pending > 0 && isReady && accountId !== undefined && offered !== question;
  const isShown = isOpen === true && candidates.length > 0;
  const isOffered = useDialogTurn(isWaiting || isShown) && isWaiting;
  const offer = useEffectEvent(() => {
    setOffered(question);
    const isFirst = claimSpeakerReviewAutoOpen(momentId, accountId, reviewId);
    // An open review stays open when its id arrives or a new review replaces it.
    setOpen((open) => open || isFirst);
  });
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- set earlier, it would let another window take the turn
    if (isOffered) offer();
  }, [isOffered, question]);
  const isNew = useMemo(
    () => accountId !== undefined && !hasOpenedByItself(momentId, accountId, reviewId),
    [momentId, accountId, reviewId],
  );
  return {
    isOpen,
    setOpen,
    /** Whether the review is new and will open by itself. */
    isExpected: isNew && pending > 0,
  };
}
