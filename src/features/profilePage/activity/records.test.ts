/*
 * Checks how replies are turned into records: values out of range are corrected, incomplete items
 * are dropped, and a reply without its day is refused.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import {
  GetActivityDayResponseSchema,
  GetActivityHeatmapResponseSchema,
} from '#schema/vorlane/profile/v1/activity_pb.ts';
import { mapActivityDay, mapActivityHeatmap } from './records.ts';

test('reads the activity of a day, and leaves out items without a title or type', () => {
  const activity = {
    summary: { day: '2026-03-05', momentCount: -1, intensity: 9 },
    moments: [{ momentId: '3', type: 99 }],
    goalEvents: [
      { goalId: 'g', title: 'Run', type: 2 },
      { goalId: 'g', title: 'Run' },
    ],
    completedTodos: [{ todoId: 't' }],
    thoughts: [{ thoughtId: 't', content: 'Why not?' }],
  };
  expect(mapActivityDay(fromJson(GetActivityDayResponseSchema, activity))).toMatchObject({
    summary: { moment_count: 0, intensity: 4 },
    moments: [{ moment_id: 3, type: 'note' }],
    goal_events: [{ goal_id: 'g', title: 'Run', type: 'completed' }],
    completed_todos: [],
    thoughts: [{ thought_id: 't' }],
  });
  // An empty reply has no summary, and without its day the rest can't be placed.
  expect(() => mapActivityDay(fromJson(GetActivityDayResponseSchema, {}))).toThrow(
    'activity day summary is required',
  );
  expect(() =>
    mapActivityHeatmap(fromJson(GetActivityHeatmapResponseSchema, { days: [{}] })),
  ).toThrow('activity day is required');
});
