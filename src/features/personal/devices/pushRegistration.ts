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

/** Whose notifications this phone gets, and as what the service knows it. */
interface Registration {
  userId: number;
  token: string;
  deviceId: string;
}

const registration = storedRecord('vorlane.push.registration', (stored) =>
  isRecord(stored) ? (stored as Partial<Registration>) : {},
);

/** In milliseconds. A sign-out waits for it before the service hears of it. */
const patience = 10_000;

const addressOf = (deviceId: string) => `/push/devices/${encodeURIComponent(deviceId)}`;

/**
 * Tells the service how to reach this phone, where the mobile shell runs. Once for each address: whoever has removed the
 * phone from the list, or switched something off there, is not overruled.
 */
export const registerForPush = singleFlight(
  (userId: number): Promise<void> => (registering = register(userId)),
  String,
);

/** Whoever signs out meanwhile must not be registered after that. */
let registering: Promise<void> | undefined;

async function register(userId: number): Promise<void> {
  const platform = getMobilePlatform();
  const plugin = getMobilePlugin('PushNotifications', ['getToken']);
  // Whoever acts as another user must not go on hearing of that user's things.
  if (!platform || !plugin || isImpersonating()) return;
  const isSameSession = sessionGuard();
  try {
    const { token } = await withTimeout(plugin.getToken(), patience, 'No token');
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

/** Whoever signs out hears nothing more on this phone. */
deleteAtSignOut(async () => {
  await registering;
  const { deviceId } = registration.read();
  registration.remove();
  return deviceId && addressOf(deviceId);
});
