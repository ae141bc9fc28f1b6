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
  let permissions = snapshot;
  for (const kind of ['microphone', 'notifications', 'storage'] as const) {
    const answeredStates = ['granted', 'unsupported', ...(kind === 'microphone' ? [] : ['denied'])];
    if (answeredStates.includes(permissions[kind])) continue;
    const answer = await requestGuidePermission(permissions, kind);
    permissions = answer.snapshot;
    if (answer.outcome !== 'granted') break;
  }
  return permissions;
}
