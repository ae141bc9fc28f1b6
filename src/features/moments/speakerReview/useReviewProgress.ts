import { useMemo, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { createStore, useStore } from 'zustand';
import { sessionGuard } from '#transport/session/generation.ts';
import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { firstProgress, type ReviewAccess, type ReviewProgress } from './reviewProgress.ts';

const begin = () => createStore<ReviewProgress>(() => firstProgress);

/** Keeps how far the user has come. Another moment, or another question about it, begins anew. */
export function useReviewProgress(momentId: number, prompt?: SpeakerReviewPrompt) {
  const [review, setReview] = useState(() => ({ momentId, prompt, store: begin() }));
  if (review.momentId !== momentId || review.prompt !== prompt) {
    // A question that is settled takes nothing back: whoever has answered it is not asked again.
    const goesOn = review.momentId === momentId && (!prompt || isSameReview(review.prompt, prompt));
    setReview({ momentId, prompt, store: goesOn ? review.store : begin() });
  }
  const { store } = review;
  const newest = useLatest(store);

  const access = useMemo<ReviewAccess>(
    () => ({
      get: store.getState,
      set: store.setState,
      guard() {
        const isSameSession = sessionGuard();
        return () => isSameSession() && newest.current === store;
      },
    }),
    [newest, store],
  );
  return [useStore(store), access] as const;
}
