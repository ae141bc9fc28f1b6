import { timestampDate, type Timestamp } from '@bufbuild/protobuf/wkt';
import {
  GetActivityDayRequestSchema,
  GetActivityDayResponseSchema,
  GetActivityHeatmapRequestSchema,
  GetActivityHeatmapResponseSchema,
} from '#schema/vorlane/profile/v1/activity_pb.ts';
import { threadsOf } from '../assistant/threads.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { todosOf } from './todos.ts';

/** Tells the day of a time in a time zone, as "2026-03-05". */
function calendar(timeZone: string) {
  try {
    // An empty time zone becomes undefined, which makes `Intl` use the zone of the running
    // process. An unknown zone throws here, and the catch turns that into a refusal with status
    // 400.
    const format = new Intl.DateTimeFormat('en-CA', { timeZone: timeZone || undefined });
    return (time?: Timestamp) => time && format.format(timestampDate(time));
  } catch {
    throw new Refusal(400, 'INVALID_ARGUMENT', `There is no time zone ${timeZone}`);
  }
}

/**
 * Dates without a time are parsed as midnight UTC, so neighbouring days differ by exactly 24
 * hours, even when local clocks change.
 */
const isNextDay = (day: string, earlier?: string) =>
  Date.parse(day) - Date.parse(earlier ?? '') === 24 * 60 * 60 * 1000;

/**
 * Needs distinct days in ascending order. For 1, 2 and 4 March the current streak runs 1, 2, 1, so
 * the result is 2. Without days it is 0.
 */
function longestStreak(days: string[]) {
  let [longest, current] = [0, 0];
  for (const [index, day] of days.entries()) {
    current = isNextDay(day, days[index - 1]) ? current + 1 : 1;
    longest = Math.max(longest, current);
  }
  return longest;
}

/** What the user did on each day. */
export const activity: Family = ({ state, shelves }) => {
  const momentsOf = (uid: number) => shelves.moments.of(uid).map(({ moment }) => moment!);

  // The intensity is the number of moments, capped at 4: two moments give 2, and six give 4.
  const figures = (day: string, moments: { durationSec: number }[]) => ({
    day,
    momentCount: moments.length,
    recordingSeconds: moments.reduce((sum, { durationSec }) => sum + durationSec, 0),
    intensity: Math.min(4, moments.length),
  });

  function heatmap(asked: Asked) {
    const { timeZone, startDay, endDay } = read(GetActivityHeatmapRequestSchema, asked);
    const dayOf = calendar(timeZone);
    const moments = momentsOf(asked.uid);
    // The set keeps one entry for each day, however many moments it has. Moments without a time
    // belong to no day and are dropped.
    const active = new Set(moments.flatMap(({ occurredAt }) => dayOf(occurredAt) ?? []));
    // Days in the form "2026-03-05" sort as text in date order, so plain string comparison works,
    // and both ends of the range are included. `longestStreak` relies on this sorting. A streak
    // that began before `startDay` counts only from there.
    const days = [...active]
      .filter((day) => startDay <= day && day <= endDay)
      .sort()
      .map((day) =>
        figures(
          day,
          moments.filter(({ occurredAt }) => dayOf(occurredAt) === day),
        ),
      );
    const seconds = days.reduce((sum, { recordingSeconds }) => sum + recordingSeconds, 0);
    return reply(GetActivityHeatmapResponseSchema, {
      timeZone,
      days,
      activeDays: days.length,
      totalRecordingSeconds: BigInt(seconds),
      longestStreak: longestStreak(days.map(({ day }) => day)),
    });
  }

  function oneDay(asked: Asked) {
    // The day from the path is compared as text, so it only matches in the form "2026-03-05".
    const day = asked.params.day!;
    const dayOf = calendar(read(GetActivityDayRequestSchema, asked).timeZone);
    const moments = momentsOf(asked.uid).filter(({ occurredAt }) => dayOf(occurredAt) === day);
    return reply(GetActivityDayResponseSchema, {
      summary: figures(day, moments),
      moments: moments.map(({ id, title, type, occurredAt, durationSec, summaryRunId }) => ({
        momentId: id,
        title,
        type,
        occurredAt,
        durationSeconds: durationSec,
        documentId: shelves.runs.find(asked.uid, summaryRunId)?.documentId,
      })),
      chats: threadsOf(state)
        .of(asked.uid)
        .map(({ session }) => session!)
        .filter(({ createdAt }) => dayOf(createdAt) === day)
        .map(({ sessionId, title, createdAt }) => ({
          sessionId,
          title,
          firstMessageAt: createdAt,
        })),
      completedTodos: todosOf(state)
        .of(asked.uid)
        .filter(({ completedAt }) => dayOf(completedAt) === day)
        .map(({ todoId, content }) => ({ todoId, title: content?.title })),
    });
  }

  return {
    calls: [
      ['GET', '/profile/activity', 'user', heatmap],
      ['GET', '/profile/activity/{day}', 'user', oneDay],
    ],
  };
};
