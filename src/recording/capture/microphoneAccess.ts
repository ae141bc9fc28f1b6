/*
 * Reports the recording permissions and opens the microphone. Apart from the platform the snapshot
 * is fixed, and a request asks nobody: it resolves to that snapshot with the outcome 'blocked'.
 * Opening the stream consults neither.
 */
import '#unbuilt.ts';
import type { PermissionConfirmTexts } from '#shell/hosts/mobile.ts';
import {
  type PermissionRequestResult,
  type RecordingPermissionSnapshot,
  recordingHostKind,
} from '#shell/hosts/microphone/permissions.ts';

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
 * With exact, a device that is gone makes the promise reject instead of giving another microphone.
 * No id, or an empty one, leaves the choice to the browser.
 */
export const openMicrophoneStream = (
  deviceId?: string,
  _signal?: AbortSignal,
): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    audio: deviceId ? { deviceId: { exact: deviceId } } : true,
  });
