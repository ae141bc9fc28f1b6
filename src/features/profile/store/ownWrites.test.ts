/*
 * Checks how `merge` combines a response with the held list, once for a complete response and once
 * for a partial one.
 */
import { expect, test } from 'vitest';
import type { ProfileGoal } from '../goal.ts';
import { createOwnWrites } from './ownWrites.ts';

const goal = (goal_id: string, title = 'read') => ({ goal_id, title }) as ProfileGoal;
const writesOf = () => createOwnWrites<ProfileGoal>(({ goal_id }) => goal_id);
const brief = (goals: ProfileGoal[]) => goals.map(({ goal_id, title }) => `${goal_id} ${title}`);

test('a response neither reverts later changes nor restores deleted items', () => {
  const writes = writesOf();
  writes.begin('before')();
  const end = writes.begin('pending');
  // The revision is 3 here, and `pending` is still marked. `before` was last written at 2, so its
  // read version wins, while `made` and `deleted` get 5 and 6 and count as ours.
  const seen = writes.see();
  end();
  writes.touch('made');
  writes.touch('deleted');
  const read = ['before', 'pending', 'deleted', 'new'].map((id) => goal(id));
  const held = ['before', 'gone', 'pending', 'made'].map((id) => goal(id, 'held'));
  expect(brief(writes.merge(seen, read, held, true))).toEqual([
    'before read',
    'new read',
    'pending held',
    'made held',
  ]);
});

test('keeps goals in their place until their page has loaded', () => {
  const writes = writesOf();
  const held = ['one', 'two', 'three'].map((id) => goal(id, 'held'));
  // The merged map keeps the place of the first `two` but takes the later value.
  expect(brief(writes.merge(writes.see(), [goal('two')], held, false))).toEqual([
    'one held',
    'two read',
    'three held',
  ]);
});
