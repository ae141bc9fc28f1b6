import { buildConfig } from '#base/buildConfig.ts';
import { storedText } from '#base/stored.ts';

export type ScheduleNotificationPermission = NotificationPermission | 'unsupported';

/** Some phones let only workers show notifications. What a page has learned of it holds for this device. */
const refusal = storedText('vorlane.schedule-notifications.refused');

/** Nothing where pages may not show any. */
export function showNotification(
  title: string,
  options?: NotificationOptions,
): Notification | undefined {
  try {
    return new Notification(title, options);
  } catch {
    refusal.write('true');
    return undefined;
  }
}

/** Whether the browser may show notifications. Phones with the application get them from the service instead. */
export function scheduleNotificationPermission(): ScheduleNotificationPermission {
  if (buildConfig.target === 'shell' || !('Notification' in globalThis)) return 'unsupported';
  // Before the user has allowed any, this one stays unseen, and only tells whether there can be others.
  const isUntried = Notification.permission === 'default' && refusal.read() === undefined;
  if (isUntried && showNotification('')) refusal.write('false');
  return refusal.read() === 'true' ? 'unsupported' : Notification.permission;
}
