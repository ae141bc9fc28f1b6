/*
 * Checks `compareTodos` by shuffling a list that is written in the expected order and sorting it
 * again.
 */
import { expect, test } from 'vitest';
import type { Todo } from './todo.ts';
import { compareTodos } from './todoOrder.ts';

const todo = (todo_id: string, about: Partial<Todo> = {}): Todo => ({
  todo_id,
  title: '',
  status: 'pending',
  origin: 'user_created',
  etag: '1',
  ...about,
});

test('sorts pending todos by due date, and puts completed todos after them, the latest first', () => {
  const done = { status: 'completed' } as const;
  const inOrder = [
    todo('today', { due_at: '2026-03-05T10:00:00Z' }),
    todo('tomorrow', { due_at: '2026-03-06T10:00:00Z' }),
    todo('a whenever'),
    todo('b whenever'),
    todo('done today', { ...done, completed_at: '2026-03-05T09:00:00Z', due_at: '2020-01-01' }),
    todo('done yesterday', { ...done, completed_at: '2026-03-04T09:00:00Z' }),
    todo('done once', done),
    undefined,
  ];
  // Each place from 0 to 7 must occur exactly once. Another item in `inOrder` needs its place here
  // too, or the comparison fails.
  const mixed = [5, 2, 0, 7, 3, 6, 1, 4].map((place) => inOrder[place]);
  // Wrap the items, because `sort` always moves undefined to the end without calling the compare function.
  const compared = mixed.map((each) => ({ each })).sort((a, b) => compareTodos(a.each, b.each));
  expect(compared.map(({ each }) => each)).toEqual(inOrder);
});
