/** The end of a session in this window. */
export interface Leave {
  /** Whose session it was. */
  userId?: number;
  /**
   * Its user has ended it: nothing of them stays on the device but what waits for their return. Where another window has
   * seen to that, they may have come back since, and this one forgets only what it has written itself.
   */
  forget?: 'device' | 'window';
  /** Why it has ended, or that it has: the sign-in page shows it. */
  reason?: string;
  /** Where the next sign-in leads, if its user has asked for this end to come in another way. */
  returnTo?: string;
  /** What this page must still see done. */
  until?: Promise<unknown>;
}

/** The recordings whose upload was cut short, as far as this device still holds them. */
export interface RecordingRecoveries {
  /** Settles when the stored recordings of the user have been looked through. */
  activateRecordingUploadRecoveries(userId: number): Promise<void>;
  deactivateRecordingUploadRecoveries(): Promise<void>;
}

/** What this floor must ask of the floors above it. They register it; nothing here imports them. */
interface UpperFloors {
  /** Ends the session on this device and shows the sign-in page, with the reason if the user did not ask for it. */
  signOutToLogin(reason?: string): void;
  /** Starts the page anew for whoever is signed in by then, as soon as its recordings are safe. */
  startAnew(leave: Omit<Leave, 'userId'>): void;
  /** Settles once this page records nobody any more; nothing while it does not. */
  untilRecorded(): Promise<void> | undefined;
  /** The address of the page at a path with names in place of what varies in it, some of which is secret. */
  patternAt(path: string): string;
  /** Whether this device keeps recordings of the user that the service does not have yet. */
  hasUnsentRecordings(): boolean;
  /** The same for the videos of broadcasts. */
  hasUnsentVideos(userId: number): Promise<boolean>;
  loadRecordingRecoveries(): Promise<RecordingRecoveries>;
  /** The user's account is gone, and so must be all that this device has kept of their recordings. */
  deleteRecordingsOf(userId: number): Promise<void>;
  /** Takes over what the mobile shell's own recorder left behind. */
  recoverNativeRecordings(userId: number): Promise<void>;
}

/** Until the upper floors have registered, nobody can be led to the sign-in page. */
export const appCallbacks: UpperFloors = {
  signOutToLogin: () => {},
  startAnew: () => {},
  untilRecorded: () => undefined,
  patternAt: (path) => /^\/[^/]*/.exec(path)?.[0] ?? '',
  hasUnsentRecordings: () => false,
  hasUnsentVideos: async () => false,
  loadRecordingRecoveries: () => Promise.reject(new Error('No recording recoveries registered')),
  deleteRecordingsOf: async () => {},
  recoverNativeRecordings: async () => {},
};

/** Called once by each upper floor at start-up, with its own part. */
export function registerAppCallbacks(part: Partial<UpperFloors>): void {
  Object.assign(appCallbacks, part);
}
