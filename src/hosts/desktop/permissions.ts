/*
 * Reads and requests the permissions for recording the microphone and the system audio, and
 * translates the plugin's answers into the client's states. Whether system audio is asked about
 * depends on the shell having that plugin. If the plugins for permissions or recording files are
 * missing, the adapter of an older host is used.
 */
import type { DesktopPermissionState, RecordingPermissionsAdapter } from './adapters.ts';
import type { DesktopPlugins } from './contract.ts';
import { getDesktopHost, getOlderDesktopHost, getDesktopPlugin } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import { getRecordingFilesPlugin } from './recordingFiles.ts';
import { getSystemAudioPlugin } from './systemAudio.ts';

type Permissions = DesktopPlugins['Permissions'];

/**
 * An answer outside this table, or none at all, becomes "unknown" in `get`.
 */
const microphoneStates: Record<string, DesktopPermissionState> = {
  granted: 'granted',
  prompt: 'not-determined',
  denied: 'denied',
  unsupported: 'restricted',
};

const createPermissionsAdapter = onePerSource(
  (permissions: Permissions): RecordingPermissionsAdapter => ({
    async get() {
      // Looked up again in each call, because the adapter is built once and then reused.
      const hasSystemAudio = getSystemAudioPlugin() !== undefined;
      const answer = await permissions.check({
        names: hasSystemAudio ? ['microphone', 'systemAudio'] : ['microphone'],
      });
      const systemAudioSupported = hasSystemAudio && answer.systemAudio !== 'unsupported';
      // Only a refusal is passed on. For example, "granted" and "prompt" both end as "unknown",
      // while "unsupported" is caught by the line above.
      const refused = answer.systemAudio === 'denied' ? 'denied' : 'unknown';
      return {
        microphone: microphoneStates[answer.microphone ?? ''] ?? 'unknown',
        systemAudio: systemAudioSupported ? refused : 'unsupported',
        systemAudioSupported,
      };
    },
    async requestMicrophone() {
      return (await permissions.request({ names: ['microphone'] })).microphone === 'granted';
    },
    async openSettings(kind) {
      // False means that no settings page was opened.
      if (kind === 'system-audio' && !getSystemAudioPlugin()) return false;
      await permissions.openSettings({ name: kind === 'system-audio' ? 'systemAudio' : kind });
      return true;
    },
  }),
);

/** Returns undefined except on macOS, as other systems don't restrict what a desktop application records. */
export function getRecordingPermissionsAdapter(): RecordingPermissionsAdapter | undefined {
  const permissions =
    getDesktopHost()?.os === 'darwin' && getRecordingFilesPlugin()
      ? getDesktopPlugin('Permissions', ['check', 'request', 'openSettings'])
      : undefined;
  if (permissions) return createPermissionsAdapter(permissions);
  const older = getOlderDesktopHost();
  return older?.platform === 'darwin' ? older.recordingPermissions : undefined;
}
