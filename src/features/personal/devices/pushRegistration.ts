import { isRecord } from '#base/isRecord.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedRecord } from '#base/stored.ts';
import { getMobilePlatform, getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import {
  cancelDeletionAtSignOut,
  deleteAtSignOut,
} from '#features/account/session/pendingSignOuts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { getClientInfo } from '#transport/telemetry/clientInfo.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { pushDevicesApi } from './api.ts';

/** The last registration of this phone for push notifications. */
interface Registration {
  userId: number;
  token: string;
  deviceId: string;
}

const registration = storedRecord('vorlane.push.registration', (stored) =>
  isRecord(stored) ? (stored as Partial<Registration>) : {},
);

/**
 * The longest time to wait for the phone's token. A sign-out waits for a running registration, so a phone that never
 * returns its token must not block the sign-out.
 */
const tokenTimeoutMs = 10_000;

const addressOf = (deviceId: string) => `/push/devices/${encodeURIComponent(deviceId)}`;

/**
 * Registers this phone for push notifications, if the page runs in the mobile shell. Registers each token only once.
 * Otherwise a phone that the user has removed from the list would come back, and notifications that they turned off
 * there would be on again.
 */
export const registerForPush = singleFlight(
  (userId: number): Promise<void> => (registering = register(userId)),
  String,
);

/** The latest registration. A sign-out waits for its end, because it can't unregister the phone before. */
let registering: Promise<void> | undefined;

async function register(userId: number): Promise<void> {
  const platform = getMobilePlatform();
  const plugin = getMobilePlugin('PushNotifications', ['getToken']);
  // During impersonation, the phone would be registered for the other user, and would go on getting their
  // notifications.
  if (!platform || !plugin || isImpersonating()) return;
  const isSameSession = sessionGuard();
  try {
    const { token } = await withTimeout(plugin.getToken(), tokenTimeoutMs, 'No token');
    const known = registration.read();
    const isKnown = token === known.token && userId === known.userId;
    if (!token || isKnown || !isSameSession()) return;
    const { appVersion, osVersion } = getClientInfo();
    const { device_id: deviceId } = await pushDevicesApi.registerPushDevice({
      platform: platform === 'ios' ? 'apns' : 'fcm',
      device_token: token,
      app_version: appVersion,
      os_version: osVersion,
      schedule_reminder_enabled: true,
    });
    cancelDeletionAtSignOut(addressOf(deviceId));
    registration.write({ userId, token, deviceId });
  } catch (failure) {
    reportUnexpectedError(failure);
  }
}

/** Unregister the phone when the user signs out, so that it gets no more notifications for them. */
deleteAtSignOut(async () => {
  await registering;
  const { deviceId } = registration.read();
  registration.remove();
  return deviceId && addressOf(deviceId);
});
