import { ignoreNotFound } from '#transport/failures/errors.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { everyMinute } from '#base/everyMinute.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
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

/** What is known falls due by itself: only what other devices change has to be asked for. */
const beatsBetweenLooks = 3;

interface ReminderState {
  /** The newest first. */
  due: ScheduleReminder[];
  /** The keys of those that are just being acknowledged. */
  acknowledging: string[];
  /** Whether the last look for reminders failed. */
  syncFailed: boolean;
  /** Whether the user wants notifications of the system. Absent while nobody is reminded of anything. */
  notificationsEnabled?: boolean;
  permission: ScheduleNotificationPermission;
}

interface Reminders {
  coordinator: ReturnType<typeof createReminderCoordinator>;
  notifications: ReturnType<typeof createReminderNotifications>;
  stop: () => void;
}

/** What runs for the signed-in user, if anything. */
let running: Reminders | undefined;

const idle = {
  due: [],
  acknowledging: [],
  syncFailed: false,
  notificationsEnabled: undefined,
};

/** The reminders that are due, and whether the system shows them too. */
export const useScheduleReminderStore = createSessionStore(
  (): ReminderState => ({ ...idle, permission: scheduleNotificationPermission() }),
  (set, get) => ({
    refresh: async (): Promise<void> => running?.coordinator.refresh(),

    /** Tells the service that the user has seen it. */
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

    /** Tells whether it is now as wanted: the browser may refuse. */
    async setNotificationsEnabled(wanted: boolean): Promise<boolean> {
      const mine = running;
      if (!mine) return false;
      const isAsWanted = await mine.notifications.setEnabled(wanted);
      if (mine !== running) return false;
      set({
        notificationsEnabled: mine.notifications.isEnabled(),
        permission: scheduleNotificationPermission(),
      });
      void mine.notifications.reconcile(get().due);
      return isAsWanted;
    },
  }),
);

/** Reminds the user of appointments until it is stopped; `open` shows them. */
export function startScheduleReminders(userId: number, open: () => void): () => void {
  running?.stop();
  // Nobody is reminded of another person's appointments.
  if (isImpersonating()) return () => undefined;

  const isSameSession = sessionGuard();
  const isValid = () => running === mine && isSameSession();
  const change = (state: Partial<ReminderState>) => useScheduleReminderStore.setState(state);
  const notifications = createReminderNotifications({ userId, open });
  const coordinator = createReminderCoordinator({
    async list(...page) {
      if (!navigator.onLine) throw new Error('Reminders cannot be listed without a network');
      return schedulesApi.listUpcomingReminders(...page);
    },
    async publish(due) {
      if (!isValid()) return;
      change({ due });
      await notifications.reconcile(due);
      // The first one may have shown that this device has none.
      if (isValid()) change({ permission: scheduleNotificationPermission() });
    },
    synced: (ok) => isValid() && change({ syncFailed: !ok }),
  });
  const watching = new AbortController();
  const { signal } = watching;
  const unsubscribe = subscribeScheduleChanges(coordinator.apply);

  function wake(): void {
    change({
      notificationsEnabled: notifications.isEnabled(),
      permission: scheduleNotificationPermission(),
    });
    void coordinator.refresh();
  }
  onFocusOrReconnect(wake, signal);
  // What is shown here may have been answered on another device.
  const isAnyShown = () => useScheduleReminderStore.getState().due.length > 0;
  const stopsOfBeats = [
    everyMinute(() => void (isAnyShown() && coordinator.refresh())),
    everyMinute(() => void (isAnyShown() || coordinator.refresh()), beatsBetweenLooks),
  ];

  const mine: Reminders = {
    coordinator,
    notifications,
    stop() {
      if (running !== mine) return;
      running = undefined;
      watching.abort();
      stopsOfBeats.forEach((stop) => stop());
      unsubscribe();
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
