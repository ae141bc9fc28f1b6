import { useMemo, useState } from 'react';
import { createStore, useStore } from 'zustand';
import { isSameReview, type SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { firstProgress, type ReviewAccess, type ReviewProgress } from './reviewProgress.ts';

const begin = () => createStore<ReviewProgress>(() => firstProgress);

/** Stores the state of a speaker review. Another moment or a new review starts from the beginning. */
export function useReviewProgress(momentId: number, prompt?: SpeakerReviewPrompt) {
  const [review, setReview] = useState(() => ({ momentId, prompt, store: begin() }));
  if (review.momentId !== momentId || review.prompt !== prompt) {
    // Keep the state when a review is finished, so that the user isn't asked again about the same speakers.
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
