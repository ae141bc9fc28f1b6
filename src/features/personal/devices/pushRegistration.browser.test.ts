/*
 * Tests push registration and the permission question against a test service and a simulated iOS
 * phone. The tests share the phone, the stored registration and the service's state, so several
 * steps exist only to clear or sidestep what an earlier step left behind. A changed push token
 * makes the phone count as new, and signing in again gives a session whose device list can be
 * read.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * Installed before the modules below are loaded. They are imported dynamically because static
 * imports would run ahead of this call.
 */
const phone = installMobileShell({ platform: 'ios' });
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { storeTokens } = await import('#transport/session/tokens.ts');
const { pushDevicesApi } = await import('./api.ts');
const { registerForPush } = await import('./pushRegistration.ts');
const { askToNotify } = await import('./askToNotify.ts');
const { schedulesApi } = await import('#features/schedules/api.ts');

test('registers a phone only once for each push token', async () => {
  storeTokens(await service.signIn('new@example.com'));
  await registerForPush(2);
  const [device] = await pushDevicesApi.listPushDevices();
  expect(device).toMatchObject({ platform: 'apns', schedule_reminder_enabled: true });
  // Removes the phone at the service only. The registration stored on the phone stays, so the next
  // call finds the same token and user and sends nothing.
  await pushDevicesApi.unregisterPushDevice(device!.device_id);
  await registerForPush(2);
  expect(await pushDevicesApi.listPushDevices()).toEqual([]);
  phone.answer('PushNotifications.getToken', { token: 'new' });
  await registerForPush(2);
  expect(await pushDevicesApi.listPushDevices()).toHaveLength(1);
});

test('asks for notifications once, after the first reminder, and then registers the phone', async () => {
  storeTokens(await service.signIn('new@example.com'));
  // Start with an empty list, so that the single phone expected later can only come from this
  // test.
  for (const { device_id } of await pushDevicesApi.listPushDevices())
    await pushDevicesApi.unregisterPushDevice(device_id);
  const asked = () => phone.inputsOf('RecordingKeepAlive.requestNotifications');
  // Stops listening when the test ends, so that schedule changes in later tests don't reach this
  // listener.
  onTestFinished(askToNotify(2));
  const inAnHour = new Date(Date.now() + 3_600_000).toISOString();
  const plan = (...reminders: { remind_at: string }[]) =>
    schedulesApi.createScheduleEvent({
      content: { title: 'Tea', start_at: inAnHour, time_zone: 'UTC' },
      reminders,
    });
  // A token that no earlier test registered. With a known token, `registerForPush` would return
  // without a request.
  phone.answer('PushNotifications.getToken', { token: 'allowed' });
  // An event without a reminder must not lead to the question. The next one has a reminder and
  // does.
  await plan();
  await plan({ remind_at: inAnHour });
  await expect.poll(asked).toMatchObject([{ body: expect.stringContaining('appointments') }]);
  await expect.poll(() => pushDevicesApi.listPushDevices()).toHaveLength(1);
  await plan({ remind_at: inAnHour });
  await registerForPush(2);
  expect(asked()).toHaveLength(1);
});

test('unregisters the phone when the user signs out or another user signs in', async () => {
  const devicesOf = async (email: string) => {
    storeTokens(await service.signIn(email));
    return pushDevicesApi.listPushDevices();
  };
  await devicesOf('new@example.com');
  await registerForPush(2);
  await useAuthStore.getState().signOut();
  expect(await devicesOf('new@example.com')).toEqual([]);

  // The phone may still be registering when the user signs out.
  await useAuthStore.getState().signOut();
  await devicesOf('new@example.com');
  await service.hold('POST /push/devices');
  const registered = registerForPush(2);
  await expect.poll(async () => (await service.requests()).at(-1)?.call).toBe('POST /push/devices');
  const signedOut = useAuthStore.getState().signOut();
  // These have to be awaited together: the sign-out waits for the registration, and the
  // registration waits until the service releases the held request.
  await Promise.all([registered, signedOut, service.release()]);
  expect(await devicesOf('new@example.com')).toEqual([]);

  // If the service refuses to unregister the phone, the session must end all the same.
  await registerForPush(2);
  await service.script('DELETE /push/devices/*', { status: 403 });
  const isSignOut = ({ call }: { call: string }) => call === 'POST /auth/logout';
  // Earlier sign-outs are in the list of requests too, so the test compares the count before and
  // after.
  const countSignOuts = async () => (await service.requests()).filter(isSignOut).length;
  const before = await countSignOuts();
  await useAuthStore.getState().signOut();
  expect(await countSignOuts()).toBe(before + 1);

  // Another user signs in on the same phone. Whatever the refused request left behind, the phone
  // must now be listed for this user alone.
  await devicesOf('maud@example.com');
  await registerForPush(3);
  expect(await devicesOf('maud@example.com')).toHaveLength(1);
  expect(await devicesOf('new@example.com')).toEqual([]);
});

test('signs out even if the phone never returns its push token', async () => {
  storeTokens(await service.signIn('new@example.com'));
  phone.answer('PushNotifications.getToken', new Promise(() => {}));
  // Has to come before the registration, so that its token timeout is set on the fake clock. Only
  // `setTimeout` is replaced.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const registered = registerForPush(2);
  const signedOut = useAuthStore.getState().signOut();
  // Matches the limit of 10,000 ms in `pushRegistration.ts`. The wait for the token then fails,
  // the registration ends, and the sign-out can go on.
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await Promise.all([registered, signedOut]);
  await expect.poll(async () => (await service.requests()).at(-1)?.call).toBe('POST /auth/logout');
});
