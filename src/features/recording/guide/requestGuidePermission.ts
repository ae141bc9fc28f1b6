import {
  openPermissionSettings,
  permissionConfirmTexts,
  requestNotificationPermission,
  requestStoragePermission,
} from '#features/microphone/devices/permissions.ts';
import type {
  PermissionKind,
  PermissionRequestResult,
  RecordingPermissionSnapshot,
} from '#features/microphone/devices/permissionStates.ts';
import { requestMicrophonePermission } from '#features/microphone/devices/requestPermission.ts';

const requests = {
  microphone: requestMicrophonePermission,
  notifications: requestNotificationPermission,
  storage: requestStoragePermission,
};

/**
 * Requests a permission. Phones ask the user only once, so after a refusal, this opens the system's settings instead.
 */
export async function requestGuidePermission(
  snapshot: RecordingPermissionSnapshot,
  kind: PermissionKind,
): Promise<PermissionRequestResult> {
  const isPhone = snapshot.platform === 'android' || snapshot.platform === 'harmony';
  if (isPhone && snapshot[kind] === 'denied') {
    await openPermissionSettings();
    return { snapshot, outcome: 'blocked' };
  }
  return requests[kind](permissionConfirmTexts(kind, snapshot.storageLocation));
}

/**
 * Requests all missing permissions one after the other, until the user refuses one. Optional permissions that were
 * refused before are skipped.
 */
export async function requestMissingPermissions(
  snapshot: RecordingPermissionSnapshot,
): Promise<RecordingPermissionSnapshot> {
  let known = snapshot;
  for (const kind of ['microphone', 'notifications', 'storage'] as const) {
    const settled = ['granted', 'unsupported', ...(kind === 'microphone' ? [] : ['denied'])];
    if (settled.includes(known[kind])) continue;
    const answer = await requestGuidePermission(known, kind);
    known = answer.snapshot;
    if (answer.outcome !== 'granted') break;
  }
  return known;
}
