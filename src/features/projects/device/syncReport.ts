import type { TextKey } from '#i18n/keys.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';

/** Says what the user is told. */
export class SnapshotSyncError extends Error {
  override name = 'SnapshotSyncError';
  constructor(readonly text: TextKey) {
    super(text);
  }
}

/** How far a sync has come. The phase says what is counted. */
export interface SnapshotSyncProgress {
  phase: 'scanning' | 'comparing' | 'uploading' | 'committing' | 'downloading' | 'done';
  done: number;
  total: number;
}

/** What a sync has done. */
export interface SnapshotSyncSummary {
  uploaded: number;
  downloaded: number;
  deletedLocal: number;
  deletedCloud: number;
  /** Changed on both sides; the other text lies beside the file. */
  conflicts: string[];
  /** Others have them under a name that this computer cannot tell from that of another file: they got a new one. */
  renamed: string[];
  /** Left out because of their size. */
  tooLarge: string[];
  /** The folder was not read to its end. */
  truncated: boolean;
  /** Left for the next sync. */
  failed: string[];
  state?: SnapshotStateRecord;
}
