/** Recording that is complete only in this page's memory, because the disk has refused some of it. */
interface RetainedCapture {
  /** Stores the recording as one file, if it belongs to this user. */
  restoreLocalBackup(ownerId: number): Promise<void>;
}

/** Keyed by recording id. The entries stay after a sign-out, because their user may sign in again on this page. */
export const retainedCaptures = new Map<string, RetainedCapture>();
