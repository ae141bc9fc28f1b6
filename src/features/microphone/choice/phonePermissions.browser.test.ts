import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

installMobileShell();
const { permissionConfirmTexts } = await import('../devices/permissions.ts');
const { readRecordingPermissionSnapshot } = await import('../devices/permissionSnapshot.ts');
const { requestMicrophonePermission } = await import('../devices/requestPermission.ts');

const request = () => requestMicrophonePermission(permissionConfirmTexts('microphone'));

test('the phone tells what is allowed, and what it does not tell is unknown', async () => {
  const phone = installMobileShell();
  expect(await readRecordingPermissionSnapshot()).toEqual({
    platform: 'android',
    microphone: 'prompt',
    notifications: 'prompt',
    systemAudio: 'prompt',
    storage: 'granted',
    pausesInBackground: false,
  });
  phone.answer('RecordingKeepAlive.getStatus', new Error('no answer'));
  delete phone.plugins.SystemAudio;
  expect(await readRecordingPermissionSnapshot()).toMatchObject({
    microphone: 'unknown',
    systemAudio: 'unsupported',
    storage: 'unsupported',
  });
});

test('an iPhone tells whether it records while it is locked', async () => {
  const phone = installMobileShell({ platform: 'ios' });
  expect((await readRecordingPermissionSnapshot()).pausesInBackground).toBe(false);
  phone.answer('RecordingKeepAlive.getStatus', { microphone: 'granted' });
  expect((await readRecordingPermissionSnapshot()).pausesInBackground).toBe(true);
});

test.each([
  ['dismissed', 'prompt', 'dismissed'],
  [undefined, 'granted', 'granted'],
  [undefined, 'restricted', 'blocked'],
])('an answer of %s with a microphone that is %s means %s', async (answer, microphone, outcome) => {
  const phone = installMobileShell();
  phone.answer('RecordingKeepAlive.requestMicrophone', { outcome: answer });
  phone.answer('RecordingKeepAlive.getStatus', { microphone });
  expect((await request()).outcome).toBe(outcome);
});

test('a phone without such a plugin asks by opening the microphone', async () => {
  const phone = installMobileShell();
  delete phone.plugins.RecordingKeepAlive;
  const { snapshot, outcome } = await request();
  expect([snapshot.microphone, snapshot.notifications, outcome]).toEqual([
    'granted',
    'unknown',
    'granted',
  ]);
});
