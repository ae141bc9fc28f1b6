import { clamp } from '#base/clamp.ts';
import type { MomentType } from '#models/moments/moment.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { MomentType as MomentTypeEnum } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  ActivityGoalEventType,
  type ActivityHeatmapDay,
  type GetActivityDayResponse,
  type GetActivityHeatmapResponse,
} from '#schema/vorlane/profile/v1/activity_pb.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';

/** The amount of the user's activity on a day. */
export interface ActivityDayStats {
  /** A day such as "2026-03-05". */
  day: string;
  moment_count: number;
  /**
   * Includes the whole day, in seconds; the views round it to minutes.
   */
  recording_seconds: number;
  /** From 0 (no activity) to 4. */
  intensity: number;
}

export interface ActivityHeatmap {
  time_zone: string;
  /** Days without activity are missing. */
  days: ActivityDayStats[];
  /**
   * Taken from the reply as it is, not counted from the days above.
   */
  active_days: number;
  total_recording_seconds: number;
  /** The highest number of active days in a row. */
  longest_streak: number;
}

export interface ActivityDayMoment {
  moment_id: number;
  /**
   * May be empty, as the mapper doesn't check it. The list of records then shows a general text.
   */
  title: string;
  type: MomentType;
  /**
   * May be missing. Such a moment comes first in the list of the day and is ignored in the time
   * span.
   */
  occurred_at?: string;
  duration_seconds: number;
  document_id?: string;
}

export interface ActivityDayChat {
  session_id: string;
  title: string;
  first_message_at?: string;
  /** The message to which the chat scrolls when the user opens it. */
  anchor_message_id?: string;
}

/** Everything that the user did on a day. */
export interface ActivityDay {
  summary: ActivityDayStats;
  moments: ActivityDayMoment[];
  chats: ActivityDayChat[];
  /**
   * The type is a word such as "completed" or "created", not the number of the enum.
   */
  goal_events: { goal_id: string; title: string; type: WordOf<typeof ActivityGoalEventType> }[];
  completed_todos: { todo_id: string; title: string }[];
  thoughts: { thought_id: string; content: string }[];
  warnings: MomentWarning[];
}

/**
 * Negative amounts become 0, and the intensity is kept from 0 to 4, the levels that the heatmap
 * has. A reply with a count of -1 and an intensity of 9 gives 0 and 4.
 */
const mapDayStats = (stats: ActivityHeatmapDay): ActivityDayStats => ({
  day: stats.day,
  moment_count: Math.max(0, stats.momentCount),
  recording_seconds: Math.max(0, stats.recordingSeconds),
  intensity: clamp(stats.intensity, 0, 4),
});

export const mapActivityHeatmap = (heatmap: GetActivityHeatmapResponse): ActivityHeatmap => ({
  time_zone: heatmap.timeZone,
  days: heatmap.days.map((stats) => {
    // The views use the day as a key and parse it as a date, so a single entry without one fails
    // the whole reply.
    requirePart(stats.day, 'activity day');
    return mapDayStats(stats);
  }),
  active_days: heatmap.activeDays,
  total_recording_seconds: toSafeInteger(heatmap.totalRecordingSeconds, 'total_recording_seconds'),
  longest_streak: heatmap.longestStreak,
});

export function mapActivityDay(activity: GetActivityDayResponse): ActivityDay {
  // Covers both a missing summary and one with an empty day.
  if (!activity.summary?.day) throw invalidReply('activity day summary is required');
  return {
    summary: mapDayStats(activity.summary),
    moments: activity.moments.map((moment) => ({
      moment_id: toSafeInteger(moment.momentId, 'id'),
      title: moment.title,
      type: enumWord(MomentTypeEnum, moment.type) ?? 'note',
      occurred_at: timestampToIso(moment.occurredAt),
      duration_seconds: Math.max(0, moment.durationSeconds),
      document_id: moment.documentId || undefined,
    })),
    chats: activity.chats.map((chat) => ({
      session_id: chat.sessionId,
      title: chat.title,
      first_message_at: timestampToIso(chat.firstMessageAt),
      anchor_message_id: chat.anchorMessageId || undefined,
    })),
    goal_events: activity.goalEvents.flatMap(({ goalId, title, type }) => {
      // An event whose type has no word is dropped, as it couldn't be shown as either a new or a
      // completed goal. This differs from moments, which have a fallback type.
      const word = enumWord(ActivityGoalEventType, type);
      return goalId && title && word ? { goal_id: goalId, title, type: word } : [];
    }),
    completed_todos: activity.completedTodos.flatMap(({ todoId, title }) =>
      todoId && title ? { todo_id: todoId, title } : [],
    ),
    thoughts: activity.thoughts.flatMap(({ thoughtId, content }) =>
      thoughtId && content ? { thought_id: thoughtId, content } : [],
    ),
    warnings: mapServiceWarnings(activity.warnings),
  };
}
