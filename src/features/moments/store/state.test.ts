/*
 * Checks that `withoutDeleted` falls back to the open moment of the state before, here 8, when the
 * next state brings back deleted moment 7.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { firstMomentState, withoutDeleted } from './state.ts';

test('a late response for a deleted moment does not close the moment that is open', () => {
  const detailOf = (id: number) => ({ moment: { id } }) as MomentDetail;
  const open = { ...firstMomentState(), currentDetail: detailOf(8) };
  const next = withoutDeleted({ ...open, currentDetail: detailOf(7) }, open, new Set([7]));
  // `toBe` compares identity, so an equal copy would fail too.
  expect(next.currentDetail).toBe(open.currentDetail);
});
