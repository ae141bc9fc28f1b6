import { storedText } from '#base/stored.ts';
import { getMobilePlatform, getMobilePlugin } from '#hosts/mobile.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { getClientInfo } from '#transport/telemetry/clientInfo.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { pushDevicesApi } from './api.ts';

/**
 * Tells the service how to reach this phone, where the mobile shell runs. Once for each address: whoever has removed the
 * phone from the list, or switched something off there, is not overruled.
 */
export async function registerForPush(userId: number): Promise<void> {
  const platform = getMobilePlatform();
  const plugin = getMobilePlugin('PushNotifications', ['getToken']);
  if (!platform || !plugin) return;
  const isSameSession = sessionGuard();
  const registered = storedText(`vorlane.push.registered.${userId}`);
  try {
    const { token } = await plugin.getToken();
    if (!token || token === registered.read() || !isSameSession()) return;
    const { appVersion, osVersion } = getClientInfo();
    await pushDevicesApi.registerPushDevice({
      platform: platform === 'ios' ? 'apns' : 'fcm',
      device_token: token,
      app_version: appVersion,
      os_version: osVersion,
      schedule_reminder_enabled: true,
    });
    registered.write(token);
  } catch (failure) {
    reportUnexpectedError(failure);
  }
}
