/** `android` is the mobile application, even on an iPhone. */
export type RecordingHostKind = 'harmony' | 'desktop' | 'android' | 'web';

export type PermissionState =
  | 'granted'
  | 'prompt'
  | 'prompt-with-rationale'
  | 'denied'
  | 'unsupported'
  | 'unknown';

/** "dismissed" means that the user has closed the question without an answer. */
export type PermissionOutcome = 'granted' | 'dismissed' | 'blocked';

export interface RecordingPermissionSnapshot {
  platform: RecordingHostKind;
  microphone: PermissionState;
  notifications: PermissionState;
  systemAudio: PermissionState;
  storage: PermissionState;
  /** Set if an iPhone records nothing while it is locked. */
  pausesInBackground?: boolean;
  /** The phone's own name for the location where it stores recordings. */
  storageLocation?: string;
}

export interface PermissionRequestResult {
  snapshot: RecordingPermissionSnapshot;
  outcome: PermissionOutcome;
}

export type PermissionKind = 'microphone' | 'notifications' | 'storage';

const permissionStates = new Map<unknown, PermissionState>([
  ['granted', 'granted'],
  ['prompt', 'prompt'],
  ['not-determined', 'prompt'],
  ['prompt-with-rationale', 'prompt-with-rationale'],
  ['denied', 'denied'],
  ['restricted', 'denied'],
  ['unsupported', 'unsupported'],
]);

/** Converts a permission state that a host has reported. Returns "unknown" for an unexpected value. */
export const normalizePermissionState = (reported: unknown): PermissionState =>
  permissionStates.get(reported) ?? 'unknown';

/** Whether the user needn't be asked for the permission. "unsupported" means that the host has no such permission. */
export const isUsable = (state: PermissionState): boolean =>
  state === 'granted' || state === 'unsupported';

export const hasMicrophoneAccess = ({ microphone }: RecordingPermissionSnapshot): boolean =>
  isUsable(microphone);
