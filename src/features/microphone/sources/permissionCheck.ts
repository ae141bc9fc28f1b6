/*
 * Decides whether a recording may start, first through the general microphone check and then,
 * where a desktop adapter exists, through the system's own permission states. It returns silently
 * if nothing stands in the way and otherwise throws.
 */
import type { RecordingPermissionsAdapter } from '#hosts/desktop/adapters.ts';
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import type { RecordingSource } from '../captureShapes.ts';
import { ensureMicrophoneAccess } from '../devices/guard.ts';
import { getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';
import { RecordingGateAbort, RecordingPermissionError } from './failures.ts';

const patienceMs = 3000;

async function readPermissions(adapter: RecordingPermissionsAdapter) {
  // A rejected read and one that takes longer than three seconds end in the same error, so a
  // silent host can't hold up the start forever.
  try {
    return await withTimeout(adapter.get(), patienceMs, t('errors.permissionTimeout'));
  } catch {
    throw new RecordingPermissionError('microphone', t('errors.permissionUnreadable'));
  }
}

async function requireDesktopMicrophone(adapter: RecordingPermissionsAdapter, state: string) {
  if (state === 'denied' || state === 'restricted')
    throw new RecordingPermissionError('microphone', t('errors.micDenied'));
  // Only an undecided state leads to a request. A state such as `granted` passes without one.
  if (state !== 'not-determined') return;
  const isGranted = await adapter.requestMicrophone().catch(() => false);
  const { microphone } = await readPermissions(adapter);
  // Either sign of consent is enough: if the request fails but the fresh state says `granted`, the
  // recording goes on.
  if (!isGranted && microphone !== 'granted')
    throw new RecordingPermissionError('microphone', t('errors.micNotEnabled'));
}

/** Asks for the permissions that a recording needs, before any input is opened. */
export async function checkRecordingPermissions(source: RecordingSource): Promise<void> {
  // Android allows system audio only together with the microphone permission. Browsers have no such rule.
  if (source !== 'system' || getAndroidSystemAudioPlugin()) {
    const outcome = await ensureMicrophoneAccess('record');
    if (outcome !== 'granted') throw new RecordingGateAbort(outcome);
  }
  const adapter = getRecordingPermissionsAdapter();
  if (!adapter) return;
  const { microphone, systemAudioSupported } = await readPermissions(adapter);
  // Checked before the desktop microphone request, so the user isn't asked for a recording that
  // can't take place.
  if (source !== 'microphone' && !systemAudioSupported)
    throw new RecordingPermissionError('system-audio', t('errors.systemAudioUnsupportedOS'));
  if (source !== 'system') await requireDesktopMicrophone(adapter, microphone);
}
