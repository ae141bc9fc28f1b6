import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import type { ActivityDay, ActivityDayChat, ActivityDayMoment } from './records.ts';

export type DayRecord = { time?: string } & (
  | { moment: ActivityDayMoment; chat?: undefined }
  | { chat: ActivityDayChat; moment?: undefined }
);

/** Returns the moments and chats of a day, sorted by time. Those without a time come first. */
export const dayRecords = ({ moments, chats }: ActivityDay): DayRecord[] =>
  [
    ...moments.map((moment) => ({ moment, time: moment.occurred_at })),
    ...chats.map((chat) => ({ chat, time: chat.first_message_at })),
  ].toSorted((one, other) => (one.time ?? '').localeCompare(other.time ?? ''));

/** Returns the time from the first to the last record, for example "09:05 – 17:30". */
export function timeSpan(records: readonly DayRecord[]): string {
  const times = records.flatMap(({ time }) => (time ? formatTimeOfDay(time) : []));
  const [first = '–', last = first] = [times[0], times.at(-1)];
  return first === last ? first : `${first} – ${last}`;
}
