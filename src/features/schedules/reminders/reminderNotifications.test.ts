/*
 * Checks the system notifications of reminders with a fake `Notification` class that records what
 * is on screen. `openWindow` creates the notifications of one window; several calls within a test
 * share the stubbed storage and the queue `turns`, as real windows share their storage and lock.
 * The tests pass reminders to `reconcile`, fire browser events by hand, and compare the titles
 * still shown.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import type { ScheduleReminder } from '../schedule.ts';
import { scheduleNotificationPermission } from './notificationPermission.ts';
import { createReminderNotifications } from './reminderNotifications.ts';

class SystemNotification extends EventTarget {
  static permission = 'granted';
  static requestPermission = async () => SystemNotification.permission;
  static shown: SystemNotification[] = [];

  constructor(readonly title: string) {
    super();
    // Also records the empty notification that is used to test whether pages can show any.
    SystemNotification.shown.push(this);
  }

  close() {
    const { shown } = SystemNotification;
    // Assigns a new array, so a list read earlier doesn't change.
    SystemNotification.shown = shown.filter((each) => each !== this);
    // Browsers fire this event too, and the code under test uses it to forget the notification.
    this.dispatchEvent(new Event('close'));
  }
}

const titles = () => SystemNotification.shown.map(({ title }) => title);
const open = vi.fn();
let turns: ReturnType<typeof createSerialQueue>;

/** Creates the notifications of one window. All windows share the storage and the lock. */
const openWindow = () =>
  createReminderNotifications({
    userId: 1,
    open,
    // The queue takes the work first and the name second, the reverse of `takeTurn`.
    takeTurn: (name, work) => turns.inTurn(work, name),
  });

const reminder = (title: string): ScheduleReminder => ({
  schedule_id: title,
  reminder_id: 'r',
  title,
  time_zone: 'UTC',
  start_at: '2026-03-05T12:00:00Z',
  remind_at: '2026-03-05T11:45:00Z',
});

beforeEach(() => {
  // A new map for each test, so the setting and the history of one test don't reach the next.
  const stored = new Map<string, string>();
  const localStorage = {
    getItem: (key: string) => stored.get(key),
    setItem: (key: string, value: string) => stored.set(key, value),
  };
  vi.stubGlobal('window', { localStorage });
  vi.stubGlobal('Notification', SystemNotification);
  SystemNotification.shown = [];
  SystemNotification.permission = 'granted';
  turns = createSerialQueue();
});
afterEach(() => void vi.unstubAllGlobals());

test('shows a reminder only once in several windows, and not again in a later one', async () => {
  const windows = [openWindow(), openWindow()];
  expect(await windows[0]!.setEnabled(true)).toBe(true);
  // The second window reads the setting from storage. Its turn comes after the first has stored
  // both keys, so it shows nothing.
  await Promise.all(windows.map((each) => each.reconcile([reminder('a'), reminder('b')])));
  expect(titles()).toEqual(['a', 'b']);
  await Promise.all(windows.map((each) => each.reconcile([reminder('b')])));
  expect(titles()).toEqual(['b']);
  windows.forEach((each) => each.stop());
  // The stopped windows have closed 'b', but its key is still in the stored history.
  await openWindow().reconcile([reminder('a'), reminder('b')]);
  expect(titles()).toEqual([]);
});

test('shows notifications only if the user has switched them on and the browser allows them', async () => {
  const notifications = openWindow();
  await notifications.reconcile([reminder('a')]);
  expect(titles()).toEqual([]);
  SystemNotification.permission = 'denied';
  expect(await notifications.setEnabled(true)).toBe(false);
  SystemNotification.permission = 'granted';
  expect(await notifications.setEnabled(true)).toBe(true);
  // 'a' wasn't shown while notifications were off, so it isn't in the history and can still
  // appear.
  await notifications.reconcile([reminder('a')]);
  expect(titles()).toEqual(['a']);
  await notifications.setEnabled(false);
  expect(titles()).toEqual([]);
});

test.each(['default', 'granted'])(
  'offers no notifications if only service workers can show them (permission: %s)',
  async (permission) => {
    SystemNotification.permission = permission;
    // Makes the constructor throw. The spy sits on this array only, and `beforeEach` replaces the
    // array.
    vi.spyOn(SystemNotification.shown, 'push').mockImplementation(() => {
      throw new TypeError('Illegal constructor');
    });
    // With 'default', the trial notification fails here already. With 'granted' there is no trial,
    // so switching on succeeds and the first reminder reveals the failure.
    await openWindow().setEnabled(true);
    await openWindow().reconcile([reminder('a')]);
    expect(scheduleNotificationPermission()).toBe('unsupported');
  },
);

test('tests only once whether pages can show notifications', () => {
  SystemNotification.permission = 'default';
  const read = [scheduleNotificationPermission(), scheduleNotificationPermission()];
  expect([read, titles()]).toEqual([['default', 'default'], ['']]);
});

test('follows the last click on the switch, even if the browser answers an earlier one later', async () => {
  const notifications = openWindow();
  // Runs up to the permission request as press 1. The next call makes it press 2, so the answer to
  // the first is ignored.
  const on = notifications.setEnabled(true);
  expect(await notifications.setEnabled(false)).toBe(true);
  expect([await on, notifications.isEnabled()]).toEqual([false, false]);
});

test('shows a notification again after an error, and opens the appointments after a click', async () => {
  const notifications = openWindow();
  await notifications.setEnabled(true);
  await notifications.reconcile([reminder('a')]);
  // `pop` takes the notification off the screen without a close event. The error then removes its
  // key from the history, so the next `reconcile` shows 'a' again.
  SystemNotification.shown.pop()!.dispatchEvent(new Event('error'));
  await notifications.reconcile([reminder('a')]);
  SystemNotification.shown[0]!.dispatchEvent(new Event('click'));
  // `open` isn't cleared between tests; the count is 1 because no other test clicks.
  expect([open.mock.calls.length, titles()]).toEqual([1, []]);
});
