/*
 * Generates Maud's goals and to-dos with creation dates spread over the past `days` days. Both
 * functions draw an age first and derive the update from a smaller age, so that no entry changes
 * before it exists. They share one `Random`, so adding or moving a draw changes everything
 * generated afterwards.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { ProfileGoalKind, ProfileGoalStatus } from '#schema/vorlane/profile/v1/goal_pb.ts';
import { UserTodoStatus } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { clockIn, inDays } from '../../core/days.ts';
import { addTodo } from '../../personal/todos.ts';
import { addGoal } from '../../profile/goals.ts';
import type { Store } from '../../store.ts';
import type { Random } from './random.ts';
import { goalTitles, todoTitles } from './yearTexts.ts';

const goalCount = 130;
const todoCount = 200;
const goalKinds = [ProfileGoalKind.ONE_TIME, ProfileGoalKind.HABIT, ProfileGoalKind.MILESTONE];

/**
 * The month carries no year, so goals almost a year apart can show the same one.
 */
const monthOf = (daysAgo: number) =>
  clockIn(-daysAgo, 12).toLocaleDateString('en', { month: 'long' });

/** Adds goals from the last `days` days. */
export function addGoals({ state }: Store, uid: number, days: number, random: Random): void {
  for (let number = 0; number < goalCount; number += 1) {
    // With 0, progress is 0 of 0 for done and open goals alike. Otherwise an open goal stays below
    // its target.
    const target = random.pick([0, 1, 5, 12]);
    const isDone = random.next() < 0.6;
    const daysAgo = random.below(days);
    addGoal(state, uid, {
      createdAt: inDays(-daysAgo),
      updatedAt: inDays(-random.below(daysAgo)),
      content: {
        title: `${goalTitles[number % goalTitles.length]} in ${monthOf(daysAgo)}`,
        kind: random.pick(goalKinds),
      },
      status: isDone ? ProfileGoalStatus.COMPLETED : ProfileGoalStatus.ACTIVE,
      progressTarget: target,
      progressCurrent: isDone ? target : random.below(target),
      dueAt: timestampFromDate(clockIn(Math.ceil(random.next() * 60) - 6, 18)),
    });
  }
}

/** Adds to-dos from the last `days` days. Only those of the last week are still open. */
export function addTodos({ state }: Store, uid: number, days: number, random: Random): void {
  for (let number = 0; number < todoCount; number += 1) {
    const daysAgo = random.below(days);
    // Age 6 is still open and due today, age 7 is done.
    const isDone = daysAgo > 6;
    // An age of 30 and a draw of 0.5 give 15 days ago. Done to-dos use the same date as their
    // completion, so the two agree.
    const updatedAt = inDays(-random.below(daysAgo));
    addTodo(state, uid, {
      content: {
        title: random.pick(todoTitles),
        dueAt: isDone ? undefined : timestampFromDate(clockIn(6 - daysAgo, 18)),
      },
      status: isDone ? UserTodoStatus.COMPLETED : UserTodoStatus.PENDING,
      createdAt: inDays(-daysAgo),
      updatedAt,
      completedAt: isDone ? updatedAt : undefined,
    });
  }
}
