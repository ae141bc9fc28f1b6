/*
 * Asks for the microphone permission in the way of the current host and returns the outcome with a
 * snapshot. Phones with the plugin report their own outcome; the other paths derive it from the
 * snapshot's microphone state. Where no host interface can ask, `probeMicrophoneAccess` does, and
 * its failure goes to the caller instead of becoming an outcome.
 */
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { readHarmonyMicrophonePermission } from '#hosts/harmony.ts';
import type { PermissionConfirmTexts } from '#hosts/mobile.ts';
import { probeMicrophoneAccess } from './browserPermission.ts';
import { settlePermissionOutcome } from './permissions.ts';
import { browserSnapshot, readRecordingPermissionSnapshot } from './permissionSnapshot.ts';
import type { PermissionRequestResult, RecordingPermissionSnapshot } from './permissionStates.ts';
import { getRecordingKeepAlivePlugin, recordingHostKind } from './recordingHost.ts';

/**
 * Stricter than `isUsable`: "unsupported", "prompt" and "unknown" all give "blocked".
 */
const grantedOrBlocked = (snapshot: RecordingPermissionSnapshot): PermissionRequestResult => ({
  snapshot,
  outcome: snapshot.microphone === 'granted' ? 'granted' : 'blocked',
});

async function requestOnHarmony(): Promise<PermissionRequestResult> {
  const { microphone } = await readHarmonyMicrophonePermission(true);
  // The answer to the request replaces the microphone state of the snapshot, so the outcome rests
  // on what the user has just decided.
  return grantedOrBlocked({ ...(await readRecordingPermissionSnapshot()), microphone });
}

async function requestOnPhone(texts: PermissionConfirmTexts): Promise<PermissionRequestResult> {
  const plugin = getRecordingKeepAlivePlugin();
  if (plugin) return settlePermissionOutcome(await plugin.requestMicrophone(texts), 'microphone');
  // If the probe rejects, the next line isn't reached. The microphone can therefore be set to
  // "granted" there, whatever the snapshot says.
  await probeMicrophoneAccess();
  return grantedOrBlocked({ ...(await readRecordingPermissionSnapshot()), microphone: 'granted' });
}

async function requestInBrowser(platform: 'desktop' | 'web'): Promise<PermissionRequestResult> {
  await probeMicrophoneAccess();
  // Builds the snapshot from the successful probe and doesn't query the browser again.
  return grantedOrBlocked(browserSnapshot(platform, 'granted'));
}

async function requestOnDesktop(): Promise<PermissionRequestResult> {
  const adapter = getRecordingPermissionsAdapter();
  if (!adapter) return requestInBrowser('desktop');
  // The result of the call isn't used. The snapshot read afterwards decides.
  await adapter.requestMicrophone();
  const snapshot = await readRecordingPermissionSnapshot();
  // Right after the user has allowed the microphone, macOS may not report that yet.
  const microphone = snapshot.microphone === 'unknown' ? 'granted' : snapshot.microphone;
  // Only "unknown" is taken as granted. A reported "denied" or "prompt" stays and gives "blocked".
  return grantedOrBlocked({ ...snapshot, microphone });
}

/** Asks the user for the microphone permission. Only the mobile application shows `texts`. */
export async function requestMicrophonePermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  switch (recordingHostKind()) {
    case 'harmony':
      return requestOnHarmony();
    case 'android':
      return requestOnPhone(texts);
    case 'desktop':
      return requestOnDesktop();
    case 'web':
      return requestInBrowser('web');
  }
}
