import type { PermissionConfirmTexts } from '#hosts/mobile.ts';
import type { PermissionRequestResult, RecordingPermissionSnapshot } from './permissionStates.ts';

/** What the recording engine knows about microphones and this floor needs. */
export interface MicrophoneEngine {
  readRecordingPermissionSnapshot(): Promise<RecordingPermissionSnapshot>;
  requestMicrophonePermission(texts: PermissionConfirmTexts): Promise<PermissionRequestResult>;
  openMicrophoneStream(deviceId?: string, signal?: AbortSignal): Promise<MediaStream>;
}

let load: () => Promise<MicrophoneEngine> = () =>
  Promise.reject(new Error('The recording engine is not registered'));

/** Called once at start-up; the engine itself loads on its first use. */
export function registerMicrophoneEngine(loader: () => Promise<MicrophoneEngine>): void {
  load = loader;
}

export const microphoneEngine = (): Promise<MicrophoneEngine> => load();
