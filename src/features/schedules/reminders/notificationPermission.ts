import { buildConfig } from '#base/buildConfig.ts';
import { storedText } from '#base/stored.ts';

export type ScheduleNotificationPermission = NotificationPermission | 'unsupported';

/**
 * On some phones, only service workers can show notifications. "true" if this is such a device, undefined if it hasn't
 * been tested.
 */
const refusal = storedText('vorlane.schedule-notifications.refused');

/** Returns undefined if pages can't show notifications in this browser. */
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

/**
 * Returns whether the browser may show notifications. The native application on phones gets them from the service
 * instead.
 */
export function scheduleNotificationPermission(): ScheduleNotificationPermission {
  if (buildConfig.target === 'shell' || !('Notification' in globalThis)) return 'unsupported';
  // Test with an empty notification. Before the user has given permission it stays invisible, but the browser throws an
  // error if pages can't show notifications at all.
  const isUntried = Notification.permission === 'default' && refusal.read() === undefined;
  if (isUntried && showNotification('')) refusal.write('false');
  return refusal.read() === 'true' ? 'unsupported' : Notification.permission;
}
