/*
 * Checks that data for a deleted moment leaves another open moment alone. The session signal is
 * never aborted, so only `endFor` marks anything as ended.
 */
import { expect, test } from 'vitest';
import { momentWork } from './momentWork.ts';
import { firstMomentState } from './state.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';

test('a late response for a deleted moment does not close the moment that is open', () => {
  const detailOf = (id: number) => ({ moment: { id } }) as MomentDetail;
  const work = momentWork(new AbortController().signal);
  work.endFor(7);
  const open = { ...firstMomentState(), currentDetail: detailOf(8) };
  const next = work.withoutDeleted({ currentDetail: detailOf(7) }, open);
  // `toBe` compares references, so an equal copy would fail.
  expect(next.currentDetail).toBe(open.currentDetail);
});
