import '#base/unbuilt.ts';
import type { SnapshotSyncProgress, SnapshotSyncSummary } from './snapshotSync.ts';

export interface SnapshotSync {
  /** The project has a folder on this computer. */
  available: boolean;
  /** False in a shell that is too old to sync. */
  shellReady: boolean;
  canSync: boolean;
  /** Present while a sync runs. */
  progress?: SnapshotSyncProgress;
  /** Of the last sync that came to its end. */
  summary?: SnapshotSyncSummary;
  /** In milliseconds since the epoch, 0 for never. */
  lastSyncAt: number;
  sync: () => Promise<void>;
}

/** Keeps the project's folder on this computer and its copy in the cloud the same, when the user asks for it. */
export const useSnapshotSync = (
  _projectId: string,
  _canEdit: boolean,
  _onSynced: () => void,
): SnapshotSync => ({
  available: false,
  shellReady: false,
  canSync: false,
  lastSyncAt: 0,
  sync: async () => undefined,
});
