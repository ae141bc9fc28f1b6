/*
 * Runs the loop over missing permissions against a doubled phone shell and checks which native
 * calls reach it. Each test installs its own shell, reads a snapshot of its permissions and passes
 * that to the loop.
 */
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

// Install the shell before the imports, because the modules check only once whether they run in a shell.
installMobileShell();
const { requestMissingPermissions } = await import('./requestGuidePermission.ts');
const { readRecordingPermissionSnapshot } =
  await import('#features/microphone/devices/permissionSnapshot.ts');

test('requests the permissions of a phone one after the other', async () => {
  const phone = installMobileShell();
  const allowed = await requestMissingPermissions(await readRecordingPermissionSnapshot());
  expect(allowed.microphone).toBe('granted');
  expect(phone.inputsOf('RecordingKeepAlive.requestNotifications')).toHaveLength(1);
  expect(phone.inputsOf('RecordingKeepAlive.requestStorage')).toHaveLength(0);
});

test('opens the settings for a refused microphone, and requests nothing else', async () => {
  const phone = installMobileShell({ microphone: 'denied' });
  // A microphone in the state 'denied' leads to the settings and the outcome 'blocked'. Every
  // outcome except 'granted' ends the loop, so the notifications are not reached.
  await requestMissingPermissions(await readRecordingPermissionSnapshot());
  expect(phone.inputsOf('RecordingKeepAlive.openSettings')).toHaveLength(1);
  expect(phone.inputsOf('RecordingKeepAlive.requestMicrophone')).toHaveLength(0);
  expect(phone.inputsOf('RecordingKeepAlive.requestNotifications')).toHaveLength(0);
});
