import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import {
  ActivityGoalEventType,
  GetActivityDayRequestSchema,
  GetActivityDayResponseSchema,
  GetActivityHeatmapRequestSchema,
  GetActivityHeatmapResponseSchema,
} from '#schema/vorlane/profile/v1/activity_pb.ts';
import { ProfileGoalStatus } from '#schema/vorlane/profile/v1/goal_pb.ts';
import { threadsOf } from '../assistant/threads.ts';
import type { Controller } from '../controller.ts';
import { dayMs } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { todosOf } from '../personal/todos.ts';
import { dayFormatter } from './dayFormatter.ts';
import { goalsOf } from './goals.ts';
import { opinionsIn } from './profile.ts';
import { conversationsOfDays, linesOfTime } from './spokenLines.ts';

/**
 * Date-only strings are parsed as midnight UTC, so neighbouring days stay exactly one `dayMs`
 * apart even when local clocks change.
 */
const isNextDay = (day: string, earlier?: string) =>
  Date.parse(day) - Date.parse(earlier ?? '') === dayMs;

/**
 * Needs distinct days in ascending order, because each day is compared only with the one before
 * it. For 2026-03-01, 2026-03-02 and 2026-03-04, `current` runs 1, 2, 1 and the result is 2. An
 * empty list gives 0.
 */
function longestStreak(days: string[]) {
  let [longest, current] = [0, 0];
  for (const [index, day] of days.entries()) {
    current = isNextDay(day, days[index - 1]) ? current + 1 : 1;
    longest = Math.max(longest, current);
  }
  return longest;
}

const mostThoughts = 3;

/**
 * Intensity is the number of moments, capped at 4: two moments give 2, seven give 4. Without
 * moments all the numbers are 0.
 */
const figures = (day: string, moments: { durationSec: number }[]) => ({
  day,
  momentCount: moments.length,
  recordingSeconds: moments.reduce((sum, { durationSec }) => sum + durationSec, 0),
  intensity: Math.min(4, moments.length),
});

/** Returns the days on which the user recorded or noted something, earliest first. */
export async function activeDays(...asked: Parameters<typeof conversationsOfDays>) {
  const byDay = new Map<string, { durationSec: number }[]>();
  for (const { day, moment } of await conversationsOfDays(...asked))
    byDay.set(day, [...(byDay.get(day) ?? []), moment]);
  // A day gets an entry only through a moment, so the length of this list is the number of active
  // days. The map keeps the order in which the days first came in.
  return [...byDay].map(([day, ofDay]) => figures(day, ofDay));
}

export const secondsRecorded = (days: { recordingSeconds: number }[]) =>
  days.reduce((sum, { recordingSeconds }) => sum + recordingSeconds, 0);

/** Handles requests for what the user did on each day. */
export const activity: Controller = ({ state, collections }) => {
  async function heatmap(call: ApiRequest) {
    const request = read(GetActivityHeatmapRequestSchema, call);
    const days = await activeDays(collections, call.uid, request);
    return reply(GetActivityHeatmapResponseSchema, {
      timeZone: request.timeZone,
      days,
      activeDays: days.length,
      totalRecordingSeconds: BigInt(secondsRecorded(days)),
      longestStreak: longestStreak(days.map(({ day }) => day)),
    });
  }

  async function oneDay(call: ApiRequest) {
    const { uid } = call;
    const day = call.params.day!;
    const { timeZone } = read(GetActivityDayRequestSchema, call);
    // Throws a 400 for an unknown time zone, before any data is gathered.
    const dayOf = dayFormatter(timeZone);
    const thatDay = { timeZone, startDay: day, endDay: day };
    const moments = (await conversationsOfDays(collections, uid, thatDay)).map(
      ({ moment }) => moment,
    );
    const lines = await linesOfTime(collections, uid, day, dayOf);
    const isThen = (time?: Timestamp) => time !== undefined && dayOf(timestampMs(time)) === day;
    return reply(GetActivityDayResponseSchema, {
      summary: figures(day, moments),
      moments: moments.map(({ id, title, type, occurredAt, durationSec, summaryRunId }) => ({
        momentId: id,
        title,
        type,
        occurredAt,
        durationSeconds: durationSec,
        documentId: collections.runs.find(uid, summaryRunId)?.documentId,
      })),
      chats: threadsOf(state)
        .of(uid)
        .map(({ session }) => session!)
        .filter(({ createdAt }) => isThen(createdAt))
        .map(({ sessionId, title, createdAt }) => ({
          sessionId,
          title,
          firstMessageAt: createdAt,
        })),
      goalEvents: goalsOf(state)
        .of(uid)
        .flatMap(({ goalId, content, status, createdAt, updatedAt }) => {
          const event = (type: ActivityGoalEventType) => ({ goalId, title: content?.title, type });
          const isReached = status === ProfileGoalStatus.COMPLETED && isThen(updatedAt);
          // One goal can give two events. If it was created and completed on the same day, the
          // completion comes first.
          return [
            ...(isReached ? [event(ActivityGoalEventType.COMPLETED)] : []),
            ...(isThen(createdAt) ? [event(ActivityGoalEventType.CREATED)] : []),
          ];
        }),
      completedTodos: todosOf(state)
        .of(uid)
        .filter(({ completedAt }) => isThen(completedAt))
        .map(({ todoId, content }) => ({ todoId, title: content?.title })),
      thoughts: opinionsIn(lines)
        .slice(0, mostThoughts)
        .map(({ segmentId, text }) => ({ thoughtId: segmentId, content: text })),
    });
  }

  return {
    calls: [
      ['GET', '/profile/activity', 'user', heatmap],
      ['GET', '/profile/activity/{day}', 'user', oneDay],
    ],
  };
};
