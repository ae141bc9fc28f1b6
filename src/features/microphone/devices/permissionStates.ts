/** "android" is the mobile shell, on an iPhone too. */
export type RecordingHostKind = 'harmony' | 'desktop' | 'android' | 'web';

export type PermissionState =
  | 'granted'
  | 'prompt'
  | 'prompt-with-rationale'
  | 'denied'
  | 'unsupported'
  | 'unknown';

/** "dismissed": the user closed the question without an answer. */
export type PermissionOutcome = 'granted' | 'dismissed' | 'blocked';

export interface RecordingPermissionSnapshot {
  platform: RecordingHostKind;
  microphone: PermissionState;
  notifications: PermissionState;
  systemAudio: PermissionState;
  storage: PermissionState;
  /** An iPhone may hear nothing while it is locked. */
  pausesInBackground?: boolean;
  /** Where the phone keeps recordings, in its own words. */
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

/** The one vocabulary for what the hosts report in their own words. */
export const normalizePermissionState = (reported: unknown): PermissionState =>
  permissionStates.get(reported) ?? 'unknown';

/** There is nothing to ask for where the host knows no such permission. */
export const isUsable = (state: PermissionState): boolean =>
  state === 'granted' || state === 'unsupported';

export const hasMicrophoneAccess = ({ microphone }: RecordingPermissionSnapshot): boolean =>
  isUsable(microphone);
