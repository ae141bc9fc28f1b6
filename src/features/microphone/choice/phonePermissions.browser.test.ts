/*
 * These tests run the permission code against a double of the mobile shell and check the snapshot
 * it reads and the outcome of a request. Each test installs a shell of its own, then changes
 * answers or deletes plugins before it calls the code.
 */
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

// Static imports are evaluated before the body of a module, so the modules below are imported
// dynamically to let them find the shell while they load.
installMobileShell();
const { permissionConfirmTexts } = await import('../devices/permissions.ts');
const { readRecordingPermissionSnapshot } = await import('../devices/permissionSnapshot.ts');
const { requestMicrophonePermission } = await import('../devices/requestPermission.ts');

const request = () => requestMicrophonePermission(permissionConfirmTexts('microphone'));

test('reads the permissions of a phone, and reports missing answers as unknown', async () => {
  const phone = installMobileShell();
  expect(await readRecordingPermissionSnapshot()).toEqual({
    platform: 'android',
    microphone: 'prompt',
    notifications: 'prompt',
    systemAudio: 'prompt',
    storage: 'granted',
    pausesInBackground: false,
  });
  // A plugin that fails and a plugin that is absent give different results: the failed status
  // makes the microphone "unknown", while the deleted plugin makes the system audio "unsupported".
  phone.answer('RecordingKeepAlive.getStatus', new Error('no answer'));
  delete phone.plugins.SystemAudio;
  expect(await readRecordingPermissionSnapshot()).toMatchObject({
    microphone: 'unknown',
    systemAudio: 'unsupported',
    storage: 'unsupported',
  });
});

test('reads whether an iPhone pauses recordings in the background', async () => {
  const phone = installMobileShell({ platform: 'ios' });
  expect((await readRecordingPermissionSnapshot()).pausesInBackground).toBe(false);
  phone.answer('RecordingKeepAlive.getStatus', { microphone: 'granted' });
  expect((await readRecordingPermissionSnapshot()).pausesInBackground).toBe(true);
});

// Without an outcome in the answer, the permission read from the status decides, so "restricted"
// becomes "blocked". An explicit "dismissed" is kept although the permission is still "prompt".
test.each([
  ['dismissed', 'prompt', 'dismissed'],
  [undefined, 'granted', 'granted'],
  [undefined, 'restricted', 'blocked'],
])(
  'a request with the answer %s and the permission %s has the outcome %s',
  async (answer, microphone, outcome) => {
    const phone = installMobileShell();
    phone.answer('RecordingKeepAlive.requestMicrophone', { outcome: answer });
    phone.answer('RecordingKeepAlive.getStatus', { microphone });
    expect((await request()).outcome).toBe(outcome);
  },
);

test('opens the microphone to ask for the permission if the phone has no plugin for this', async () => {
  const phone = installMobileShell();
  // The same plugin would report the notifications, so they stay "unknown" even though the
  // microphone is granted.
  delete phone.plugins.RecordingKeepAlive;
  const { snapshot, outcome } = await request();
  expect([snapshot.microphone, snapshot.notifications, outcome]).toEqual([
    'granted',
    'unknown',
    'granted',
  ]);
});
