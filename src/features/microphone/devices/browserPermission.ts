import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import { UserFacingError } from '../userFacingError.ts';
import { stopStreamTracks } from './devices.ts';
import { normalizePermissionState, type PermissionState } from './permissionStates.ts';

const queryPatienceMs = 1500;
const probePatienceMs = 10_000;

export async function queryMicrophonePermission(): Promise<PermissionState> {
  if (!navigator.mediaDevices) return 'unsupported';
  if (!navigator.permissions) return 'unknown';
  try {
    const query = navigator.permissions.query({ name: 'microphone' as PermissionName });
    const { state } = await withTimeout(query, queryPatienceMs, 'Permission status timed out');
    return normalizePermissionState(state);
  } catch {
    return 'unknown';
  }
}

/** Opens any microphone and closes it at once. Only this makes a browser ask the user for the permission. */
export async function probeMicrophoneAccess(): Promise<void> {
  if (!navigator.mediaDevices) throw new UserFacingError(t('errors.browserNoRecording'));
  const opening = navigator.mediaDevices.getUserMedia({ audio: true }).then(stopStreamTracks);
  const opened = opening.then(() => true);
  let isAsking: boolean;
  do {
    const waited = withSoftTimeout(opened, probePatienceMs);
    const [isOpen, permission] = await Promise.all([waited, queryMicrophonePermission()]);
    if (isOpen) return;
    // The user may still be reading the browser's question, so wait longer.
    isAsking = permission === 'prompt';
  } while (isAsking);
  throw new Error(t('errors.micTimeout'));
}
