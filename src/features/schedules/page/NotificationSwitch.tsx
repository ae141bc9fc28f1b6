/*
 * Renders one button from the state of the reminder store, and asks the store for the opposite
 * setting on a click.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { BellIcon, BellOffIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useScheduleReminderStore } from '../reminders/reminderStore.ts';

/** Switches system notifications for reminders on or off. Hidden if the browser doesn't allow them. */
export function NotificationSwitch() {
  const { t } = useTranslation();
  const showToast = useToast();
  const [busy, run] = useOneAtATime();
  const { notificationsEnabled, permission, setNotificationsEnabled } = useScheduleReminderStore();
  // This return must stay below the hooks, because React needs the same hooks in each render.
  if (permission === 'unsupported' || permission === 'denied') return null;

  async function toggle(): Promise<void> {
    try {
      // A false result is shown as information, while a thrown error is shown as a failure.
      const isAsWanted = await setNotificationsEnabled(!notificationsEnabled);
      if (!isAsWanted) showToast(t('schedule.notificationDenied'), 'info');
    } catch {
      showToast(t('schedule.notificationFailed'), 'error');
    }
  }
  // Icon and label tell what a click will do, not what is set now.
  const Icon = notificationsEnabled ? BellOffIcon : BellIcon;
  return (
    <Button
      variant="secondary"
      size="sm"
      loading={busy}
      disabled={notificationsEnabled === undefined}
      onClick={() => void run(toggle)}
    >
      <Icon size={16} />
      {t(notificationsEnabled ? 'schedule.disableNotifications' : 'schedule.enableNotifications')}
    </Button>
  );
}
