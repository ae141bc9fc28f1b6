import { repeatable } from '#base/repeatable.ts';
import { storedTexts } from '#base/stored.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { ownKey, userText } from '#transport/session/userStorage.ts';
import type { ScheduleReminder } from '../schedule.ts';
import { scheduleNotificationPermission, showNotification } from './notificationPermission.ts';
import { scheduleReminderKey } from './reminderKey.ts';

const longestHistory = 5000;

interface Dependencies {
  userId: number;
  /** Opens the page of the appointments. */
  open: () => void;
  takeTurn?: typeof withCrossTabLock;
}

/** Shows each due reminder once as a system notification, even if several windows are open. */
export function createReminderNotifications({
  userId,
  open,
  takeTurn = withCrossTabLock,
}: Dependencies) {
  const turns = `schedule-notifications.seen.${userId}`;
  const historyKey = ownKey('remindersSeen', userId);
  const history = storedTexts(historyKey);
  const preference = userText('remindersWanted', { userId });

  let isEnabled = false;
  /** The keys of all reminders that have been shown, in any window. */
  let notifiedKeys = new Set(history.read());
  let due: ScheduleReminder[] = [];
  let isStopped = false;
  /**
   * Counts the clicks on the switch. If the user clicks again while the browser asks for permission, the earlier click
   * is ignored.
   */
  let presses = 0;
  const shown = new Map<string, Notification>();

  /** Reads the setting from storage, because another window may have changed it. */
  function readPreference(): boolean {
    const stored = preference.read();
    if (stored !== undefined) isEnabled = stored === 'true';
    return isEnabled;
  }

  /** Stores the keys for all windows. `failedKey` is removed, so that its reminder can be shown again. */
  function storeHistory(failedKey?: string): void {
    const keys = new Set([...notifiedKeys, ...history.read()]);
    if (failedKey) keys.delete(failedKey);
    notifiedKeys = new Set([...keys].slice(-longestHistory));
    history.write([...notifiedKeys]);
  }

  function closeExcept(keys: readonly string[]): void {
    for (const [key, notification] of shown) {
      if (keys.includes(key)) continue;
      shown.delete(key);
      notification.close();
    }
  }

  function show(reminder: ScheduleReminder, key: string): void {
    const body = formatDateTime(reminder.start_at);
    const notification = showNotification(reminder.title, { body, tag: historyKey + key });
    if (!notification) return;
    shown.set(key, notification);
    notifiedKeys.add(key);
    storeHistory();
    /** Returns whether the notification was still shown. */
    const forget = () => shown.get(key) === notification && shown.delete(key);
    notification.addEventListener('click', () => {
      if (!isStopped) open();
      notification.close();
    });
    notification.addEventListener('close', forget);
    notification.addEventListener('error', () => {
      if (!isStopped && forget()) storeHistory(key);
    });
  }

  async function deliver(): Promise<void> {
    if (isStopped) return;
    // Another window may have shown some of the reminders.
    notifiedKeys = new Set([...notifiedKeys, ...history.read()]);
    if (!readPreference() || scheduleNotificationPermission() !== 'granted') return closeExcept([]);
    for (const reminder of due) {
      const key = scheduleReminderKey(reminder);
      if (!notifiedKeys.has(key)) show(reminder, key);
    }
  }

  const deliverInTurn = repeatable(() => takeTurn(turns, deliver).catch(() => undefined));

  return {
    isEnabled: readPreference,

    /** Shows notifications for these reminders, and closes the notifications of all others. */
    reconcile(reminders: ScheduleReminder[]): Promise<void> {
      due = reminders;
      closeExcept(due.map(scheduleReminderKey));
      // Usually no reminder is due. Then there is no need to wait for the lock.
      return isStopped || due.length === 0 ? Promise.resolve() : deliverInTurn();
    },

    /**
     * Switches notifications on or off, and asks the user for permission if necessary. Resolves with whether the
     * setting is now as wanted.
     */
    async setEnabled(shouldEnable: boolean): Promise<boolean> {
      if (isStopped) return false;
      presses += 1;
      const press = presses;
      if (shouldEnable) {
        if (scheduleNotificationPermission() === 'unsupported') return false;
        const answer = await Notification.requestPermission();
        if (isStopped || press !== presses || answer !== 'granted') return false;
      }
      isEnabled = shouldEnable;
      preference.write(String(shouldEnable));
      if (!shouldEnable) closeExcept([]);
      return true;
    },

    stop(): void {
      isStopped = true;
      closeExcept([]);
    },
  };
}
