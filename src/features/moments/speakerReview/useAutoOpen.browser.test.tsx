/*
 * Checks that a review which opens by itself keeps its dialog turn, so that another dialog queued
 * at the same time stays closed.
 */
import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { waitToOpen } from '#ui/dialogQueue/openingTurns.ts';
import { useAutoOpen } from './useAutoOpen.ts';

const openNotice = vi.fn<() => void>();
/**
 * One candidate, one pending speaker and `isReady` are enough to request a turn, because
 * `useAutoOpen` reads only the length of `candidates`.
 */
const review = { reviewId: 'r', candidates: [{} as never], pending: 1, isReady: true };

function Question() {
  const { isOpen } = useAutoOpen({ momentId: 1, userId: 1, mayOpen: true, review });
  // Another dialog, which waits until the review has closed.
  useEffect(() => waitToOpen(openNotice), []);
  return isOpen && 'Who spoke?';
}

test('does not open another waiting dialog together with the review', async () => {
  renderElement(<Question />);
  await expect.element(page.getByText('Who spoke?')).toBeVisible();
  expect(openNotice).not.toHaveBeenCalled();
});
