/** How a session ends in this window. */
export interface Leave {
  /** The user of the ended session. */
  userId?: number;
  /** Set when the user has signed out, so that the user's data must not stay on this device. */
  forget?: boolean;
  /** The text that the sign-in page shows, such as why the session has ended. */
  reason?: string;
  /** The page to open after the next sign-in. */
  returnTo?: string;
  /** Work that must be finished before the page reloads. */
  until?: Promise<unknown>;
}

/** Continues interrupted uploads of recordings that are stored on this device. */
export interface RecordingRecoveries {
  /** Resolves once the user's stored recordings have been checked. */
  activateRecordingUploadRecoveries(userId: number): Promise<void>;
  deactivateRecordingUploadRecoveries(): Promise<void>;
}

/** Functions of higher layers that `transport` calls, but must not import. */
interface UpperLayers {
  /** Ends the session on this device and opens the sign-in page, which shows the reason. */
  signOutToLogin(reason?: string): void;
  /** Reloads the page as soon as all recordings are stored. */
  reloadAfterSession(leave: Omit<Leave, 'userId'>): void;
  /** Resolves when this page stops recording. Returns undefined if there is no recording. */
  untilRecordingEnds(): Promise<void> | undefined;
  /** Returns the route pattern of a path, such as `/share/:token`. The path itself may contain a secret. */
  patternAt(path: string): string;
  loadRecordingRecoveries(): Promise<RecordingRecoveries>;
  /** Deletes all recordings of a user from this device, after their account has been deleted. */
  deleteRecordingsOf(userId: number): Promise<void>;
  /** Stores and uploads recordings that the mobile shell's own recorder has kept. */
  recoverNativeRecordings(userId: number): Promise<void>;
}

/** Until the higher layers have registered their functions, these defaults are used. */
export const appCallbacks: UpperLayers = {
  signOutToLogin: () => {},
  reloadAfterSession: () => {},
  untilRecordingEnds: () => undefined,
  patternAt: (path) => /^\/[^/]*/.exec(path)?.[0] ?? '',
  loadRecordingRecoveries: () => Promise.reject(new Error('No recording recoveries registered')),
  deleteRecordingsOf: async () => {},
  recoverNativeRecordings: async () => {},
};

/** Registers functions of a higher layer. Each higher layer calls this at the start. */
export function registerAppCallbacks(part: Partial<UpperLayers>): void {
  Object.assign(appCallbacks, part);
}
