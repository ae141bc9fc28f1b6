import { formatMonthDay } from '#i18n/dates.ts';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter } from '#i18n/isoDays.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { ActivityHeatmap } from './records.ts';

/** The user's activity in the last seven days. */
export interface WeeklyReview {
  /** From the oldest day to today. */
  days: { day: string; seconds: number }[];
  seconds: number;
  /** The recorded seconds of the previous seven days. */
  previousSeconds: number;
  /**
   * The change of the recorded time from the previous seven days, in percent. Undefined if nothing was recorded in the
   * previous seven days.
   */
  change?: number;
  moments: number;
  /** `recordings` and `summaries` are undefined until the list of moments has loaded. */
  recordings?: number;
  summaries?: number;
  activeDays: number;
}

const isRecording = ({ type, duration_sec, realtime_finalization_accepted }: Moment) =>
  type === 'conversation' && (realtime_finalization_accepted || duration_sec !== undefined);

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

/** Summarizes the last seven days. `moments` must contain all moments of these days, or be empty. */
export function weeklyReview(
  heatmap: ActivityHeatmap | undefined,
  moments: readonly Moment[] = [],
  now = new Date(),
): WeeklyReview {
  const statsByDay = new Map(heatmap?.days.map((stats) => [stats.day, stats]));
  const secondsOf = (day: string) => statsByDay.get(day)?.recording_seconds ?? 0;
  const countOf = (day: string) => statsByDay.get(day)?.moment_count ?? 0;
  const today = isoDayKey(now);
  const week = Array.from({ length: 7 }, (_, index) => daysAfter(today, index - 6));

  const seconds = sum(week.map(secondsOf));
  const previousSeconds = sum(week.map((day) => secondsOf(daysAfter(day, -7))));
  const own = moments.filter(({ occurred_at, created_at }) =>
    week.includes(isoDayKey(occurred_at || created_at)),
  );
  const count = heatmap ? sum(week.map(countOf)) : own.length;
  const listed = own.length > 0 || count === 0 ? own : undefined;
  return {
    days: week.map((day) => ({ day, seconds: secondsOf(day) })),
    seconds,
    previousSeconds,
    change: previousSeconds
      ? Math.round(((seconds - previousSeconds) / previousSeconds) * 100)
      : undefined,
    moments: count,
    recordings: listed?.filter(isRecording).length,
    summaries: listed?.filter(({ summary_run_id }) => summary_run_id).length,
    activeDays: week.filter((day) => secondsOf(day) > 0 || countOf(day) > 0).length,
  };
}

/** Returns the first and the last day, for example "Mar 3 – Mar 9". */
export const reviewRange = ({ days }: WeeklyReview): string =>
  [days[0], days.at(-1)].map((point) => formatMonthDay(dateOfIsoDayKey(point!.day))).join(' – ');
