import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

test('a phone is registered once for each of its addresses', async () => {
  const phone = installMobileShell({ platform: 'ios' });
  const { storeTokens } = await import('#transport/session/tokens.ts');
  const { pushDevicesApi } = await import('./api.ts');
  const { registerForPush } = await import('./pushRegistration.ts');
  storeTokens(await service.signIn('new@example.com'));

  await registerForPush(2);
  const [device] = await pushDevicesApi.listPushDevices();
  expect(device).toMatchObject({ platform: 'apns', schedule_reminder_enabled: true });
  await pushDevicesApi.unregisterPushDevice(device!.device_id);
  await registerForPush(2);
  expect(await pushDevicesApi.listPushDevices()).toEqual([]);
  phone.answer('PushNotifications.getToken', { token: 'new' });
  await registerForPush(2);
  expect(await pushDevicesApi.listPushDevices()).toHaveLength(1);
});
