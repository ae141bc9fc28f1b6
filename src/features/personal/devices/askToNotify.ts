/*
 * Listens for schedule changes in the mobile app and, once an upcoming reminder exists, asks for
 * the notification permission and registers the phone if it is granted. The stored flag and the
 * permission state are checked before the request for reminders, so most changes after the
 * question cost no request.
 */
import { singleFlight } from '#base/singleFlight.ts';
import { storedText } from '#base/stored.ts';
import {
  permissionConfirmTexts,
  requestNotificationPermission,
} from '#features/microphone/devices/permissions.ts';
import { readRecordingPermissionSnapshot } from '#features/microphone/devices/permissionSnapshot.ts';
import { schedulesApi } from '#features/schedules/api.ts';
import { subscribeScheduleChanges } from '#features/schedules/scheduleChanges.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';
import { t } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { registerForPush } from './pushRegistration.ts';

const wasAsked = storedText('vorlane.push.asked');

const yearMs = 365 * 24 * 60 * 60_000;

async function hasReminder(): Promise<boolean> {
  const through = new Date(Date.now() + yearMs).toISOString();
  // The limit of 1 is enough, because only the existence of a reminder within the next 365 days
  // matters.
  const { items } = await schedulesApi.listUpcomingReminders(through, undefined, 1);
  return items.length > 0;
}

const ask = singleFlight(async (userId: number): Promise<void> => {
  if (wasAsked.read()) return;
  const { notifications } = await readRecordingPermissionSnapshot();
  // Returning here leaves the flag unset, so a later change is checked again.
  if (!notifications.startsWith('prompt') || !(await hasReminder())) return;
  // Set before the question is shown, so that neither a refusal nor a failure in the steps below
  // leads to a second question.
  wasAsked.write('true');
  const body = t('schedule.phoneNotifications');
  const texts = { ...permissionConfirmTexts('notifications'), body };
  const { outcome } = await requestNotificationPermission(texts);
  if (outcome === 'granted') await registerForPush(userId);
}, String);

/**
 * Asks once for the notification permission, when the user creates a reminder. Returns a function that stops listening
 * for new reminders.
 */
export function askToNotify(userId: number): () => void {
  if (!getMobilePlugin('PushNotifications', ['getToken'])) return () => {};
  return subscribeScheduleChanges(({ type }) => {
    if (type === 'saved' || type === 'invalidate') ask(userId).catch(reportUnexpectedError);
  });
}
