import { everyMinute } from '#base/everyMinute.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { schedulesApi } from '../api.ts';
import type { ScheduleReminder } from '../schedule.ts';
import { subscribeScheduleChanges } from '../scheduleChanges.ts';
import {
  scheduleNotificationPermission,
  type ScheduleNotificationPermission,
} from './notificationPermission.ts';
import { createReminderCoordinator } from './reminderCoordinator.ts';
import { scheduleReminderKey } from './reminderKey.ts';
import { createReminderNotifications } from './reminderNotifications.ts';

/** Requests are only needed for changes from other devices, so they can be rare. */
const minutesBetweenRequests = 3;

interface ReminderState {
  /** Newest first. */
  due: ScheduleReminder[];
  /** The keys of the reminders that are being acknowledged. */
  acknowledging: string[];
  /** Whether the reminders couldn't be loaded. */
  syncFailed: boolean;
  /** Whether the user wants system notifications. Undefined until `startScheduleReminders` is called. */
  notificationsEnabled?: boolean;
  permission: ScheduleNotificationPermission;
}

interface Reminders {
  coordinator: ReturnType<typeof createReminderCoordinator>;
  notifications: ReturnType<typeof createReminderNotifications>;
  stop: () => void;
}

/** The reminders of the signed-in user. Undefined until `startScheduleReminders` is called. */
let running: Reminders | undefined;

const idle = {
  due: [],
  acknowledging: [],
  syncFailed: false,
  notificationsEnabled: undefined,
};

/** Returns whether the user wants notifications, and whether the browser allows them. Both can change elsewhere. */
const notificationState = ({ isEnabled }: Reminders['notifications']) => ({
  notificationsEnabled: isEnabled(),
  permission: scheduleNotificationPermission(),
});

/** Stores the due reminders, and whether they are also shown as system notifications. */
export const useScheduleReminderStore = createSessionStore(
  (): ReminderState => ({ ...idle, permission: scheduleNotificationPermission() }),
  (set, get) => ({
    refresh: async (): Promise<void> => running?.coordinator.refresh(),

    /** Tells the service that the user has seen the reminder. */
    async acknowledge(reminder: ScheduleReminder): Promise<void> {
      const mine = running;
      const key = scheduleReminderKey(reminder);
      if (!mine || get().acknowledging.includes(key)) return;
      set(({ acknowledging }) => ({ acknowledging: [...acknowledging, key] }));
      const { schedule_id, reminder_id, occurrence_id } = reminder;
      try {
        await schedulesApi
          .acknowledgeScheduleReminder(schedule_id, reminder_id, occurrence_id)
          .catch(ignoreNotFound);
      } finally {
        set(({ acknowledging }) => ({
          acknowledging: acknowledging.filter((each) => each !== key),
        }));
        void mine.coordinator.refresh();
      }
    },

    /**
     * Switches system notifications on or off. Resolves with whether this was successful, because the browser may
     * refuse.
     */
    async setNotificationsEnabled(shouldEnable: boolean): Promise<boolean> {
      const mine = running;
      if (!mine) return false;
      const isAsWanted = await mine.notifications.setEnabled(shouldEnable);
      if (mine !== running) return false;
      set(notificationState(mine.notifications));
      void mine.notifications.reconcile(get().due);
      return isAsWanted;
    },
  }),
);

/** Refreshes the reminders after each change and at intervals. Returns a function that ends this. */
function keepFresh({ apply, refresh }: Reminders['coordinator']): () => void {
  // The user may acknowledge a reminder on another device. So while one is shown here, load the reminders every minute.
  const isAnyShown = () => useScheduleReminderStore.getState().due.length > 0;
  const stops = [
    subscribeScheduleChanges(apply),
    everyMinute(() => void (isAnyShown() && refresh())),
    everyMinute(() => void (isAnyShown() || refresh()), minutesBetweenRequests),
  ];
  return () => stops.forEach((stop) => stop());
}

/**
 * Starts the reminders of a user. `open` must show the page of the appointments. Returns a function that stops the
 * reminders.
 */
export function startScheduleReminders(userId: number, open: () => void): () => void {
  running?.stop();
  // An administrator who acts as a user doesn't get the user's reminders.
  if (isImpersonating()) return () => undefined;

  const isRunning = () => running === mine;
  const change = (state: Partial<ReminderState>) => useScheduleReminderStore.setState(state);
  const notifications = createReminderNotifications({ userId, open });
  const coordinator = createReminderCoordinator({
    async list(...page) {
      if (!navigator.onLine) throw new Error('Reminders cannot be listed without a network');
      return schedulesApi.listUpcomingReminders(...page);
    },
    async publish(due) {
      if (!isRunning()) return;
      change({ due });
      await notifications.reconcile(due);
      // The first notification may have revealed that this device doesn't allow any.
      if (isRunning()) change({ permission: scheduleNotificationPermission() });
    },
    synced: (ok) => isRunning() && change({ syncFailed: !ok }),
  });
  function wake(): void {
    change(notificationState(notifications));
    void coordinator.refresh();
  }
  const watching = new AbortController();
  onFocusOrReconnect(wake, watching.signal);
  const endRefreshes = keepFresh(coordinator);

  const mine: Reminders = {
    coordinator,
    notifications,
    stop() {
      if (!isRunning()) return;
      running = undefined;
      watching.abort();
      endRefreshes();
      coordinator.stop();
      notifications.stop();
      change(idle);
    },
  };
  running = mine;
  wake();
  return mine.stop;
}

onSessionReset(() => running?.stop());
