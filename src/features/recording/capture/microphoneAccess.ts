/*
 * Answers questions about recording permissions with fixed values, and opens the microphone
 * through the browser. Both permission functions share one snapshot, in which only the platform is
 * looked up.
 */
import '#base/unbuilt.ts';
import type { PermissionConfirmTexts } from '#hosts/mobile.ts';
import { recordingHostKind } from '#features/recording/microphone/permissions.ts';
import type {
  PermissionRequestResult,
  RecordingPermissionSnapshot,
} from '#features/recording/microphone/permissionStates.ts';

export async function readRecordingPermissionSnapshot(): Promise<RecordingPermissionSnapshot> {
  return {
    platform: recordingHostKind(),
    microphone: 'unknown',
    notifications: 'unknown',
    systemAudio: 'unknown',
    storage: 'unsupported',
    storageLocation: null,
  };
}

export async function requestMicrophonePermission(
  _texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'blocked' };
}

/**
 * A given id must match exactly, so the promise rejects if that device is missing. Without an id,
 * or with an empty one, the browser chooses the microphone.
 */
export const openMicrophoneStream = (
  deviceId?: string,
  _signal?: AbortSignal,
): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    audio: deviceId ? { deviceId: { exact: deviceId } } : true,
  });
