import { buildConfig } from '#base/buildConfig.ts';
import { storedText } from '#base/stored.ts';

export type ScheduleNotificationPermission = NotificationPermission | 'unsupported';

/** "true" if pages can't show notifications on this device, undefined if this hasn't been tested. */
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
  // Without permission, an empty notification stays invisible, but its constructor throws if pages can't show
  // notifications.
  const isUntried = Notification.permission === 'default' && refusal.read() === undefined;
  if (isUntried && showNotification('')) refusal.write('false');
  return refusal.read() === 'true' ? 'unsupported' : Notification.permission;
}
