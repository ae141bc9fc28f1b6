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

/** Asks for a permission. Phones ask only once: after a refusal the way leads through the system's settings. */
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

/** Asks one after the other for what is missing, until the user stops. What only helps is not asked for twice. */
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
