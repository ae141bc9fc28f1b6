import type { SnapshotFileRecord } from '../snapshotRecords.ts';
import type { FolderScan, ScannedFile } from './syncBridge.ts';

export type CloudFile = Pick<
  SnapshotFileRecord,
  'path' | 'version_id' | 'sha256' | 'size_bytes' | 'device_name'
>;

export interface Upload {
  file: Omit<ScannedFile, 'modifiedAt'>;
  /** The version in the cloud that the upload replaces. Empty for a new file. */
  base: string;
  /** The conflicting version in the cloud. It is kept as a copy with another name. */
  keepAsCopy?: CloudFile;
}

export interface Download {
  file: CloudFile;
  /** The download replaces only a local file with this hash. Empty if there must be no local file. */
  expectedLocalSha256: string;
  /** The conflicting local file. It must be uploaded under another name before the download replaces it. */
  keepAsCopy?: Upload['file'];
}

/** Changes that are needed so that the folder and the cloud have the same files. */
export interface SyncPlan {
  /** Paths where both sides already have the same content, or both have no file. */
  agreed: { path: string; file?: CloudFile }[];
  uploads: Upload[];
  cloudDeletions: { path: string; base: string }[];
  downloads: Download[];
  localDeletions: { path: string; expectedLocalSha256: string }[];
}

/** The files in the folder and in the cloud. */
export interface Sides {
  scan: FolderScan;
  cloud: ReadonlyMap<string, CloudFile>;
}
