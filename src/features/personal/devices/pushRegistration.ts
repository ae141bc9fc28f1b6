import { isRecord } from '#base/isRecord.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedRecord } from '#base/stored.ts';
import { deleteAtSignOut } from '#features/account/session/signOutAtService.ts';
import { getMobilePlatform, getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { sessionGuard } from '#transport/session/generation.ts';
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
 * How long to wait for the phone's push token. Without this limit, a phone that never returns a token would block the
 * sign-out.
 */
const tokenTimeoutMs = 10_000;

const addressOf = (deviceId: string) => `/push/devices/${encodeURIComponent(deviceId)}`;

/**
 * Registers this phone for push notifications. Each token is registered only once, so that a phone that the user has
 * removed from the list doesn't come back.
 */
export const registerForPush = singleFlight(
  (userId: number): Promise<void> => (registering = register(userId)),
  String,
);

/** The latest registration. A sign-out waits until this request has ended, and then unregisters the phone. */
let registering: Promise<void> | undefined;

async function register(userId: number): Promise<void> {
  const platform = getMobilePlatform();
  const plugin = getMobilePlugin('PushNotifications', ['getToken']);
  if (!platform || !plugin) return;
  const isSameSession = sessionGuard();
  try {
    const { token } = await withTimeout(plugin.getToken(), tokenTimeoutMs, 'No token');
    const registered = registration.read();
    const isKnown = token === registered.token && userId === registered.userId;
    if (!token || isKnown || !isSameSession()) return;
    const { appVersion, osVersion } = getClientInfo();
    const { device_id: deviceId } = await pushDevicesApi.registerPushDevice({
      platform: platform === 'ios' ? 'apns' : 'fcm',
      device_token: token,
      app_version: appVersion,
      os_version: osVersion,
      schedule_reminder_enabled: true,
    });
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
