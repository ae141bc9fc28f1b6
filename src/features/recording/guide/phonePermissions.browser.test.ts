import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

// The bundle must know from its start that it runs in the shell.
installMobileShell();
const { requestMissingPermissions } = await import('./requestGuidePermission.ts');
const { readRecordingPermissionSnapshot } =
  await import('#features/microphone/devices/permissionSnapshot.ts');

test('a phone asks for one permission after the other', async () => {
  const phone = installMobileShell();
  const allowed = await requestMissingPermissions(await readRecordingPermissionSnapshot());
  expect(allowed.microphone).toBe('granted');
  expect(phone.inputsOf('RecordingKeepAlive.requestNotifications')).toHaveLength(1);
  expect(phone.inputsOf('RecordingKeepAlive.requestStorage')).toHaveLength(0);
});

test('a refused microphone leads to the settings, and nothing else is asked for', async () => {
  const phone = installMobileShell({ microphone: 'denied' });
  await requestMissingPermissions(await readRecordingPermissionSnapshot());
  expect(phone.inputsOf('RecordingKeepAlive.openSettings')).toHaveLength(1);
  expect(phone.inputsOf('RecordingKeepAlive.requestMicrophone')).toHaveLength(0);
  expect(phone.inputsOf('RecordingKeepAlive.requestNotifications')).toHaveLength(0);
});
