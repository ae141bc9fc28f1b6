/*
 * Checks the reminder coordinator against a mocked list request and a fake clock. `begin` fills
 * `stored`, creates a coordinator and awaits its first refresh, so a test starts with these
 * reminders loaded. `publish` keeps the titles of the latest published reminders in `due`, in
 * published order. From there the tests move the clock, apply local changes or let requests fail,
 * and compare `due` and the calls of `synced`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ScheduleEvent, ScheduleReminder } from '../schedule.ts';
import { createReminderCoordinator } from './reminderCoordinator.ts';

const minute = 60_000;
const now = Date.parse('2026-03-05T09:00:00Z');

const reminder = (title: string, inMinutes: number): ScheduleReminder => ({
  schedule_id: title,
  reminder_id: 'r',
  title,
  start_at: '2026-03-05T12:00:00Z',
  remind_at: new Date(now + inMinutes * minute).toISOString(),
  time_zone: 'UTC',
});

let stored: ScheduleReminder[];
/**
 * Reads `stored` when called, so a test can change what the next request returns.
 */
const list = vi.fn(async () => ({ items: stored, next_page_token: '' }));
const synced = vi.fn();
let due: string[];

beforeEach(() => {
  vi.useFakeTimers({ now });
  // Clears the recorded calls but keeps the implementation, so a test that replaces it must put it
  // back.
  list.mockClear();
  stored = [];
  due = [];
});
afterEach(() => void vi.useRealTimers());

async function begin(...reminders: ScheduleReminder[]) {
  stored = reminders;
  const coordinator = createReminderCoordinator({
    list,
    synced,
    publish: (shown) => (due = shown.map(({ title }) => title)),
  });
  await coordinator.refresh();
  return coordinator;
}

test('publishes due reminders, newest first, even if the service fails', async () => {
  const { refresh, stop } = await begin(reminder('b', 0), reminder('c', 30), reminder('a', 0));
  expect(due).toEqual(['a', 'b']);
  list.mockRejectedValue(new Error('offline'));
  await refresh();
  // One millisecond before 'c' is due. The failed request has been repeated every 15 seconds by
  // now, without removing the known reminders.
  await vi.advanceTimersByTimeAsync(30 * minute - 1);
  expect(due).toEqual(['a', 'b']);
  await vi.advanceTimersByTimeAsync(1);
  expect(due).toEqual(['c', 'a', 'b']);
  expect(synced).toHaveBeenLastCalledWith(false);
  list.mockImplementation(async () => ({ items: stored, next_page_token: '' }));
  stop();
  expect([due, vi.getTimerCount()]).toEqual([[], 0]);
});

test('publishes a due reminder within seconds after sleep or a change of the clock', async () => {
  const { stop } = await begin(reminder('a', 30));
  // Moves the clock without running timers. The pending check still fires after its 20 seconds,
  // which is `minute / 3`, and then finds that the time has passed.
  vi.setSystemTime(now + 31 * minute);
  await vi.advanceTimersByTimeAsync(minute / 3);
  expect(due).toEqual(['a']);
  stop();
});

test('applies a local change at once, and ignores a list that was requested earlier', async () => {
  const coordinator = await begin(reminder('a', -1), reminder('b', -2));
  let answer = (_page: Awaited<ReturnType<typeof list>>) => {};
  // The promise sets `answer` as soon as it is created, so the test decides when this request
  // ends.
  list.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const older = coordinator.refresh();
  coordinator.apply({ type: 'deleted', scheduleId: 'a' });
  expect(due).toEqual(['b']);
  const listed = stored;
  stored = listed.slice(1);
  // The old list still contains 'a'. `apply` has raised the revision from 0 to 1 since the
  // request, so the list is dropped.
  answer({ items: listed, next_page_token: '' });
  await older;
  expect(due).toEqual(['b']);
  await vi.advanceTimersByTimeAsync(0);
  // One request from `begin`, the older one, and the one that `apply` asked for.
  expect(list).toHaveBeenCalledTimes(3);
  coordinator.stop();
});

test('publishes only reminders of an open appointment that the user has not acknowledged', async () => {
  const coordinator = await begin();
  const content = { title: 'Lunch', start_at: '2026-03-05T12:00:00Z', time_zone: 'UTC' };
  // The times are 0, 1 and 2 minutes ago, so all three are due and only the status decides.
  const reminders = (['pending', 'delivered', 'acknowledged'] as const).map((status, index) => ({
    reminder_id: status,
    remind_at: new Date(now - index * minute).toISOString(),
    status,
  }));
  const event: Omit<ScheduleEvent, 'status'> = {
    schedule_id: 'e',
    content,
    reminders,
    origin: 'user_created',
    etag: '1',
    participant_relation_ids: [],
  };
  // Nothing is awaited between these changes, because a finished refresh would replace the items
  // with the empty `stored`.
  coordinator.apply({ type: 'saved', event: { ...event, status: 'scheduled' } });
  expect(due).toEqual(['Lunch', 'Lunch']);
  coordinator.apply({ type: 'acknowledged', scheduleId: 'e', reminder: reminders[1]! });
  expect(due).toEqual(['Lunch']);
  coordinator.apply({ type: 'saved', event: { ...event, status: 'done' } });
  expect(due).toEqual([]);
  coordinator.stop();
});

test('treats a repeated page token as an error, and reports it only when it happens again', async () => {
  const coordinator = await begin(reminder('a', 0));
  synced.mockClear();
  // Two attempts with two pages each: the second page repeats the token 'x', which ends the
  // attempt.
  for (let page = 0; page < 4; page += 1)
    list.mockResolvedValueOnce({ items: [], next_page_token: 'x' });
  await coordinator.refresh();
  expect(synced).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(15_000);
  expect(synced.mock.calls).toEqual([[false]]);
  expect(due).toEqual(['a']);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(synced).toHaveBeenLastCalledWith(true);
  coordinator.stop();
});
