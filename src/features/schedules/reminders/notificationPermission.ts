import { buildConfig } from '#base/buildConfig.ts';

export type ScheduleNotificationPermission = NotificationPermission | 'unsupported';

/** Whether the browser may show notifications. Phones with the application get them from the service instead. */
export const scheduleNotificationPermission = (): ScheduleNotificationPermission =>
  buildConfig.target === 'shell' || !('Notification' in globalThis)
    ? 'unsupported'
    : Notification.permission;
