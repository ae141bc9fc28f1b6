/*
 * Reads which recording permissions the current host grants and brings the answers into one common
 * shape. `readRecordingPermissionSnapshot` picks a reader by host kind, and a desktop without an
 * adapter is read like a browser. Answers from host bridges pass through `answerOf` and
 * `normalizePermissionState`, so a failed or late answer becomes "unknown". Nothing here asks the
 * user.
 */
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { readHarmonyMicrophonePermission } from '#hosts/harmony.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { queryMicrophonePermission } from './browserPermission.ts';
import {
  normalizePermissionState,
  type PermissionState,
  type RecordingPermissionSnapshot,
} from './permissionStates.ts';
import {
  canShareSound,
  getAndroidSystemAudioPlugin,
  getRecordingKeepAlivePlugin,
  recordingHostKind,
} from './recordingHost.ts';

/** Returns "prompt" for a permission that the user is asked for when a recording starts. */
const askable = (isOffered: boolean): PermissionState => (isOffered ? 'prompt' : 'unsupported');

/**
 * Spread first in each snapshot, so that the fields after it replace these values where the host
 * has such a permission.
 */
const othersUnsupported = {
  notifications: 'unsupported',
  systemAudio: 'unsupported',
  storage: 'unsupported',
} as const;

/**
 * Waiting time for each host request, in milliseconds. A host that stays silent delays the
 * snapshot by about 3 seconds.
 */
const patienceMs = 3000;

/** Returns an empty answer if the host fails or doesn't answer in time. */
const answerOf = <Answer>(request: Promise<Answer>): Promise<Partial<Answer>> =>
  withTimeout(request, patienceMs, 'No answer').then(
    (answer) => answer ?? {},
    () => ({}),
  );

async function readHarmonySnapshot(): Promise<RecordingPermissionSnapshot> {
  // After a failure the answer is `{}`, so `microphone` is undefined here and ends up as
  // "unknown".
  const { microphone } = await answerOf(readHarmonyMicrophonePermission());
  return {
    ...othersUnsupported,
    platform: 'harmony',
    microphone: normalizePermissionState(microphone),
  };
}

async function readPhoneSnapshot(): Promise<RecordingPermissionSnapshot> {
  const plugin = getRecordingKeepAlivePlugin();
  // Without the plugin nobody can be asked for the state, so it is "unknown" and not
  // "unsupported", which `isUsable` would accept.
  if (!plugin)
    return {
      ...othersUnsupported,
      platform: 'android',
      microphone: 'unknown',
      notifications: 'unknown',
    };
  const status = await answerOf(plugin.getStatus());
  // An empty status gives "unknown" for the microphone and notifications but "unsupported" for
  // storage, because a missing storage state means that there is no such permission. In the iOS
  // shell it also sets `pausesInBackground`, since only an explicit `true` rules that out.
  return {
    platform: 'android',
    microphone: normalizePermissionState(status.microphone),
    notifications: normalizePermissionState(status.notifications),
    systemAudio: askable(getAndroidSystemAudioPlugin() !== undefined),
    storage: status.storage ? normalizePermissionState(status.storage) : 'unsupported',
    storageLocation: status.storageLocation,
    pausesInBackground: isIosShell() && status.backgroundCapture !== true,
  };
}

async function readDesktopSnapshot(): Promise<RecordingPermissionSnapshot> {
  const adapter = getRecordingPermissionsAdapter();
  if (!adapter) return readBrowserSnapshot('desktop');
  const permissions = await answerOf(adapter.get());
  // Only an explicit `false` means that system audio is unsupported. If the answer is empty, the
  // field is undefined and the state becomes "unknown".
  const hasNoSystemAudio = permissions.systemAudioSupported === false;
  return {
    ...othersUnsupported,
    platform: 'desktop',
    microphone: normalizePermissionState(permissions.microphone),
    systemAudio: hasNoSystemAudio
      ? 'unsupported'
      : normalizePermissionState(permissions.systemAudio),
  };
}

/** Returns the permissions of a browser, whose microphone permission is already known. */
export const browserSnapshot = (
  platform: 'desktop' | 'web',
  microphone: PermissionState,
): RecordingPermissionSnapshot => ({
  ...othersUnsupported,
  platform,
  microphone,
  systemAudio: askable(canShareSound()),
});

const readBrowserSnapshot = async (platform: 'desktop' | 'web') =>
  browserSnapshot(platform, await queryMicrophonePermission());

/** Returns the permissions on this device. Never throws: a permission that can't be read is "unknown". */
export async function readRecordingPermissionSnapshot(): Promise<RecordingPermissionSnapshot> {
  // The cases cover every `RecordingHostKind`, so the switch needs no default. A new kind needs
  // its own case here.
  switch (recordingHostKind()) {
    case 'harmony':
      return readHarmonySnapshot();
    case 'android':
      return readPhoneSnapshot();
    case 'desktop':
      return readDesktopSnapshot();
    case 'web':
      return readBrowserSnapshot('web');
  }
}
