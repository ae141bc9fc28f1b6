import { t } from '#texts/texts.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { stopStreamTracks } from './devices.ts';
import { normalizePermissionState, type PermissionState } from './permissionStates.ts';
import { SpokenError } from '../spokenError.ts';

const queryPatience = 1500;
const probePatience = 10_000;

export async function queryMicrophonePermission(): Promise<PermissionState> {
  if (!navigator.mediaDevices) return 'unsupported';
  if (!navigator.permissions) return 'unknown';
  try {
    const query = navigator.permissions.query({ name: 'microphone' as PermissionName });
    const { state } = await withTimeout(query, queryPatience, 'Permission status timed out');
    return normalizePermissionState(state);
  } catch {
    return 'unknown';
  }
}

function explainRefusal(failure: unknown): unknown {
  switch ((failure as Error | undefined)?.name) {
    case 'NotAllowedError':
    case 'SecurityError':
      return new SpokenError(t('errors.micDenied'));
    case 'NotFoundError':
    // WebKit's word for it.
    case 'OverconstrainedError':
      return new SpokenError(t('errors.micNotFound'));
    default:
      return failure;
  }
}

/** Opens any microphone for a moment: the only way to make a browser ask. Fails with a sentence for the user. */
export async function probeMicrophoneAccess(): Promise<void> {
  if (!navigator.mediaDevices) throw new SpokenError(t('errors.browserNoRecording'));
  const opening = navigator.mediaDevices
    .getUserMedia({ audio: true })
    .then(stopStreamTracks, (failure) => {
      throw explainRefusal(failure);
    });
  await withTimeout(opening, probePatience, t('errors.micTimeout'));
}
