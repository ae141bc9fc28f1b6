/*
 * Feeds `useReviewProgress` from a small store of prompts, to show that the progress survives the
 * removal of the prompt but not the arrival of another review.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { create } from 'zustand';
import { renderElement } from '#base/testing/renderElement.ts';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { useReviewProgress } from './useReviewProgress.ts';

const useAsked = create<{ prompt?: SpeakerReviewPrompt }>()(() => ({}));
/**
 * Without an id, the prompt is removed, as after a finished review.
 */
const ask = (review_id?: string) =>
  useAsked.setState({ prompt: review_id ? { moment_id: 7, review_id, items: [] } : undefined });

function Review() {
  const [{ error }, { set }] = useReviewProgress(7, useAsked().prompt);
  // `error` serves as a visible mark: 'new' appears whenever the progress has started from the
  // beginning.
  return <button onClick={() => set({ error: 'kept' })}>{error ?? 'new'}</button>;
}

test('keeps the answers after the review is finished, until a new review arrives', async () => {
  ask('first');
  renderElement(<Review />);
  const review = page.getByRole('button');
  await review.click();
  ask();
  await expect.element(review).toHaveTextContent('kept');
  ask('second');
  await expect.element(review).toHaveTextContent('new');
});
