import '#base/unbuilt.ts';
import type { ReactNode } from 'react';
import type { RecordingPermissionSnapshot } from '../microphone/permissionStates.ts';

export interface RecordingGuide {
  open: boolean;
  busy: boolean;
  /** What the user reads. */
  error?: string;
  /** Absent until it was first read. */
  snapshot?: RecordingPermissionSnapshot;
  show: () => Promise<void>;
  /** Gives up what waits for the guide. */
  close: () => void;
  /** Remembers the user, and runs what waits for the guide. */
  complete: () => void;
  /** Runs the action at once, or after the user went through the guide. */
  beforeFirstRecording: (action: () => void) => void;
  miniProgramConsentDialog: ReactNode;
  refresh: () => Promise<RecordingPermissionSnapshot>;
  /** Asks for everything that is missing, and tells what is allowed then. */
  requestRequired: () => Promise<RecordingPermissionSnapshot>;
  requestMicrophone: () => Promise<RecordingPermissionSnapshot>;
  requestNotifications: () => Promise<RecordingPermissionSnapshot>;
  requestStorage: () => Promise<RecordingPermissionSnapshot>;
  openSettings: (kind: 'microphone' | 'system-audio') => Promise<boolean>;
}

/** Leads the user through the permissions before the first recording. */
export function useRecordingGuide(_key?: string | number): RecordingGuide {
  throw new Error('Not there yet');
}
