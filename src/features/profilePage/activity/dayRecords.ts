import type { ActivityDay, ActivityDayChat, ActivityDayMoment } from './records.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';

export type DayRecord = { time?: string } & (
  | { moment: ActivityDayMoment; chat?: undefined }
  | { chat: ActivityDayChat; moment?: undefined }
);

/** What was recorded and asked on a day, from morning to evening. What has no time comes first. */
export const dayRecords = ({ moments, chats }: ActivityDay): DayRecord[] =>
  [
    ...moments.map((moment) => ({ moment, time: moment.occurred_at })),
    ...chats.map((chat) => ({ chat, time: chat.first_message_at })),
  ].toSorted((one, other) => (one.time ?? '').localeCompare(other.time ?? ''));

/** "09:05 – 17:30" */
export function timeSpan(records: readonly DayRecord[]): string {
  const times = records.flatMap(({ time }) => (time ? formatTimeOfDay(time) : []));
  const [first = '–', last = first] = [times[0], times.at(-1)];
  return first === last ? first : `${first} – ${last}`;
}
