import type { SnapshotFileRecord } from '../snapshotRecords.ts';
import type { FolderScan, ScannedFile } from './syncBridge.ts';
import { emptySha256 } from './syncState.ts';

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

/**
 * The paths that a sync changes on each side, with the hash of the content that it removes there. The hash is undefined
 * if there was no file, or an empty one.
 */
export interface TakenAway {
  fromCloud: ReadonlyMap<string, string | undefined>;
  fromFolder: ReadonlyMap<string, string | undefined>;
}

export function takenAway({ scan, cloud }: Sides, plan: SyncPlan): TakenAway {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  const textAt = (side: ReadonlyMap<string, { sha256: string }>, path: string) => {
    const sha256 = side.get(path)?.sha256;
    return [path, sha256 === emptySha256 ? undefined : sha256] as const;
  };
  // A conflicting version in the cloud is kept as a copy, so it isn't removed.
  const uploads = plan.uploads.filter(({ keepAsCopy }) => !keepAsCopy).map(({ file }) => file);
  const downloads = plan.downloads.map(({ file }) => file);
  return {
    fromCloud: new Map([...uploads, ...plan.cloudDeletions].map(({ path }) => textAt(cloud, path))),
    fromFolder: new Map(
      [...downloads, ...plan.localDeletions].map(({ path }) => textAt(local, path)),
    ),
  };
}

/** Returns the contents that a sync removes from both sides, except those of the files in `staying`. */
export function takenFromBoth(
  { fromCloud, fromFolder }: TakenAway,
  staying: readonly { sha256: string }[],
): Set<string> {
  const gone = new Set(fromCloud.values());
  for (const { sha256 } of staying) gone.delete(sha256);
  return new Set(
    [...fromFolder.values()].flatMap((sha256) => (sha256 && gone.has(sha256) ? [sha256] : [])),
  );
}

/**
 * Returns a function that checks whether a file may become the last copy of its content, because the sync removes this
 * content from another path.
 */
export function lastCopyMatcher({ fromCloud, fromFolder }: TakenAway) {
  const pathsOf = new Map<string, Set<string>>();
  for (const [path, sha256] of [...fromCloud, ...fromFolder])
    if (sha256) pathsOf.set(sha256, (pathsOf.get(sha256) ?? new Set()).add(path));
  return (path: string, sha256: string): boolean => {
    const paths = pathsOf.get(sha256);
    return paths !== undefined && (paths.size > 1 || !paths.has(path));
  };
}
