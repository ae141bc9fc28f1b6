import { withCursorCheck, type CursorPage, collectAllPages } from '#transport/calls/pages.ts';
import type { ScheduleEvent, ScheduleReminder } from '../schedule.ts';
import type { ScheduleChangeEvent } from '../scheduleChanges.ts';
import { scheduleReminderKey } from './reminderKey.ts';

const minute = 60_000;
const lookAhead = 24 * 60 * minute;
const retryAfter = 15_000;
/** A computer that has slept, or whose clock was set, does not say so: it is looked at now and then. */
const longestWait = 20_000;

interface Surroundings {
  list: (
    through: string,
    token: string | undefined,
    limit: number,
  ) => Promise<CursorPage<ScheduleReminder>>;
  /** Gets what is due now, the newest first. */
  publish: (due: ScheduleReminder[]) => void;
  /** Hears whether the service can be asked. One failure means nothing: it is asked again within seconds. */
  synced: (ok: boolean) => void;
}

const timeOf = ({ remind_at }: ScheduleReminder) => Date.parse(remind_at);

const newestFirst = (one: ScheduleReminder, other: ScheduleReminder) =>
  timeOf(other) - timeOf(one) || scheduleReminderKey(one).localeCompare(scheduleReminderKey(other));

const withoutTwins = (reminders: ScheduleReminder[]) => [
  ...new Map(reminders.map((reminder) => [scheduleReminderKey(reminder), reminder])).values(),
];

/** The reminders that an appointment still has to give. */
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

/** Knows the reminders of the next day, and tells which of them are due: in time, and after every change. */
export function createReminderCoordinator({ list, publish, synced }: Surroundings) {
  let items: ScheduleReminder[] = [];
  let isStopped = false;
  /** Counts what was changed here: a list that was asked for before is out of date. */
  let revision = 0;
  let request: Promise<void> | undefined;
  let refreshAgain = false;
  let failures = 0;
  let dueTimer: ReturnType<typeof setTimeout> | undefined;
  let syncTimer: ReturnType<typeof setTimeout> | undefined;

  function project(): void {
    clearTimeout(dueTimer);
    if (isStopped) return;
    const now = Date.now();
    const upcoming = items.map(timeOf).filter((time) => time > now);
    publish(items.filter((item) => timeOf(item) <= now).sort(newestFirst));
    if (upcoming.length > 0) awaitTime(Math.min(...upcoming));
  }

  function awaitTime(time: number): void {
    const look = () => {
      if (Date.now() < time) return awaitTime(time);
      project();
      void refresh();
    };
    dueTimer = setTimeout(look, Math.min(time - Date.now(), longestWait));
  }

  function readAll(): Promise<ScheduleReminder[]> {
    const through = new Date(Date.now() + lookAhead).toISOString();
    return collectAllPages(withCursorCheck((token) => list(through, token, 100)));
  }

  async function sync(): Promise<void> {
    const begun = revision;
    const counts = () => !isStopped && revision === begun;
    let hasFailed = false;
    try {
      const listed = await readAll();
      if (counts()) {
        items = withoutTwins(listed);
        failures = 0;
        synced(true);
      }
    } catch {
      hasFailed = true;
      failures += 1;
      if (counts() && failures > 1) synced(false);
    }
    request = undefined;
    // Without the service, too, what is known falls due.
    project();
    if (isStopped) return;
    if (refreshAgain) void refresh();
    else if (hasFailed) syncTimer = setTimeout(() => void refresh(), retryAfter);
  }

  function refresh(): Promise<void> {
    if (isStopped) return Promise.resolve();
    refreshAgain = request !== undefined;
    if (request) return request;
    clearTimeout(syncTimer);
    request = sync();
    return request;
  }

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
      project();
      void refresh();
    },
    stop(): void {
      isStopped = true;
      clearTimeout(dueTimer);
      clearTimeout(syncTimer);
      publish([]);
    },
  };
}
