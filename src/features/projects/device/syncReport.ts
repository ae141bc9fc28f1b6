import type { TextKey } from '#i18n/keys.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';

/** An error of a sync, with the key of the message for the user. */
export class SnapshotSyncError extends Error {
  override name = 'SnapshotSyncError';
  constructor(readonly text: TextKey) {
    super(text);
  }
}

/** The progress of a sync. The phase determines what is counted. */
export interface SnapshotSyncProgress {
  phase: 'scanning' | 'comparing' | 'uploading' | 'committing' | 'downloading' | 'done';
  done: number;
  total: number;
}

/** The result of a sync. */
export interface SnapshotSyncSummary {
  uploaded: number;
  downloaded: number;
  deletedLocal: number;
  deletedCloud: number;
  /** Files that were changed on both sides. The other version is kept as a copy beside the file. */
  conflicts: string[];
  /** Files that are too large to be synced. */
  tooLarge: string[];
  /** Whether the scan has stopped before the end of the folder. */
  truncated: boolean;
  /** Files that are left for the next sync. */
  failed: string[];
  state?: SnapshotStateRecord;
}
