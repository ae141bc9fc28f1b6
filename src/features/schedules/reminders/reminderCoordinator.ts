import { repeatable } from '#base/repeatable.ts';
import { withCursorCheck, type CursorPage, collectAllPages } from '#transport/calls/pages.ts';
import type { ScheduleEvent, ScheduleReminder } from '../schedule.ts';
import type { ScheduleChangeEvent } from '../scheduleChanges.ts';
import { scheduleReminderKey } from './reminderKey.ts';

const minute = 60_000;
const lookAhead = 24 * 60 * minute;
const retryAfterMs = 15_000;
/**
 * Timers stop while a computer sleeps, and don't notice a change of its clock. So the time is checked at least this
 * often.
 */
const longestWaitMs = 20_000;

interface Dependencies {
  list: (
    through: string,
    token: string | undefined,
    limit: number,
  ) => Promise<CursorPage<ScheduleReminder>>;
  /** Receives the due reminders, newest first. */
  publish: (due: ScheduleReminder[]) => void;
  /**
   * Receives whether the reminders could be loaded. A single error isn't reported, because the request is repeated
   * within seconds.
   */
  synced: (ok: boolean) => void;
}

const timeOf = ({ remind_at }: ScheduleReminder) => Date.parse(remind_at);

const newestFirst = (one: ScheduleReminder, other: ScheduleReminder) =>
  timeOf(other) - timeOf(one) || scheduleReminderKey(one).localeCompare(scheduleReminderKey(other));

const withoutTwins = (reminders: ScheduleReminder[]) => [
  ...new Map(reminders.map((reminder) => [scheduleReminderKey(reminder), reminder])).values(),
];

/** Returns the reminders of an appointment that the user hasn't acknowledged yet. */
function remindersOf({ schedule_id, content, reminders, status }: ScheduleEvent) {
  if (status !== 'scheduled') return [];
  const { title, start_at, time_zone } = content;
  return reminders
    .filter((reminder) => reminder.status === 'pending' || reminder.status === 'delivered')
    .map(({ reminder_id, occurrence_id, remind_at }) => {
      const due = { schedule_id, reminder_id, occurrence_id, remind_at };
      return { ...due, title, start_at, time_zone };
    });
}

/** Loads the reminders of the next 24 hours, and publishes those that are due. */
export function createReminderCoordinator({ list, publish, synced }: Dependencies) {
  let items: ScheduleReminder[] = [];
  let isStopped = false;
  /** Counts the changes made by this client. A list that was requested before the latest change is outdated. */
  let revision = 0;
  /** Counts the failed requests since the last successful one. */
  let failures = 0;
  let dueTimer: ReturnType<typeof setTimeout> | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  /** Publishes the due reminders now, and again when the next one is due. */
  function publishDue(): void {
    clearTimeout(dueTimer);
    if (isStopped) return;
    const now = Date.now();
    const upcoming = items.map(timeOf).filter((time) => time > now);
    publish(items.filter((item) => timeOf(item) <= now).sort(newestFirst));
    if (upcoming.length > 0) awaitTime(Math.min(...upcoming));
  }

  function awaitTime(time: number): void {
    const check = () => {
      if (Date.now() < time) return awaitTime(time);
      publishDue();
      void refresh();
    };
    dueTimer = setTimeout(check, Math.min(time - Date.now(), longestWaitMs));
  }

  function readAll(): Promise<ScheduleReminder[]> {
    const through = new Date(Date.now() + lookAhead).toISOString();
    return collectAllPages(withCursorCheck((token) => list(through, token, 100)));
  }

  const refresh = repeatable(async () => {
    if (isStopped) return;
    clearTimeout(retryTimer);
    const revisionBefore = revision;
    const isCurrent = () => !isStopped && revision === revisionBefore;
    try {
      const listed = await readAll();
      if (isCurrent()) {
        items = withoutTwins(listed);
        failures = 0;
        synced(true);
      }
    } catch {
      failures += 1;
      if (isCurrent() && failures > 1) synced(false);
      if (!isStopped) retryTimer = setTimeout(() => void refresh(), retryAfterMs);
    }
    // Reminders that are already known become due even if the request has failed.
    publishDue();
  });

  function withChange(change: ScheduleChangeEvent): ScheduleReminder[] {
    if (change.type === 'invalidate') return items;
    if (change.type === 'acknowledged') {
      const key = scheduleReminderKey({ schedule_id: change.scheduleId, ...change.reminder });
      return items.filter((item) => scheduleReminderKey(item) !== key);
    }
    const id = change.type === 'saved' ? change.event.schedule_id : change.scheduleId;
    const others = items.filter((item) => item.schedule_id !== id);
    return change.type === 'saved' ? [...others, ...remindersOf(change.event)] : others;
  }

  return {
    refresh,
    apply(change: ScheduleChangeEvent): void {
      if (isStopped) return;
      revision += 1;
      items = withChange(change);
      publishDue();
      void refresh();
    },
    stop(): void {
      isStopped = true;
      clearTimeout(dueTimer);
      clearTimeout(retryTimer);
      publish([]);
    },
  };
}
