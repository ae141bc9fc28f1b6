import type { Sides, SyncPlan } from './syncPlan.ts';
import { emptySha256 } from './syncState.ts';

// The rules that keep the last copy of a text. A sync removes texts when it replaces and deletes files. The user and
// other members may delete further copies at the same time.
//
// 1. If a plan would remove a text from both the folder and the cloud, the text is uploaded instead (`lostContents`).
// 2. A local file is replaced or deleted only after the cloud has its text (`contentsToArrive`).
// 3. While a sync removes a text at one path, other files with this text have no baseline entry. They get it at the end
//    of the sync, if both sides still have them (`otherCopyMatcher`). Without an entry, no sync deletes a local file.

/**
 * The paths that a sync changes on each side, with the hash of the content that it removes there. The hash is undefined
 * if there was no file, or an empty one.
 */
interface RemovedContents {
  fromCloud: ReadonlyMap<string, string | undefined>;
  fromFolder: ReadonlyMap<string, string | undefined>;
}

export function removedContents({ scan, cloud }: Sides, plan: SyncPlan): RemovedContents {
  const local = new Map(scan.files.map((file) => [file.path, file]));
  const contentAt = (side: ReadonlyMap<string, { sha256: string }>, path: string) => {
    const sha256 = side.get(path)?.sha256;
    return [path, sha256 === emptySha256 ? undefined : sha256] as const;
  };
  // A conflicting version in the cloud is kept as a copy, so it isn't removed.
  const uploads = plan.uploads.filter(({ keepAsCopy }) => !keepAsCopy).map(({ file }) => file);
  const downloads = plan.downloads.map(({ file }) => file);
  return {
    fromCloud: new Map(
      [...uploads, ...plan.cloudDeletions].map(({ path }) => contentAt(cloud, path)),
    ),
    fromFolder: new Map(
      [...downloads, ...plan.localDeletions].map(({ path }) => contentAt(local, path)),
    ),
  };
}

/** Returns the contents that are removed from both sides, except those of the files in `remaining`. */
function removedFromBoth(
  { fromCloud, fromFolder }: RemovedContents,
  remaining: readonly { sha256: string }[],
): Set<string> {
  const removed = new Set(fromCloud.values());
  for (const { sha256 } of remaining) removed.delete(sha256);
  return new Set(
    [...fromFolder.values()].flatMap((sha256) => (sha256 && removed.has(sha256) ? sha256 : [])),
  );
}

/**
 * Returns the contents that neither side would have after the sync. This happens if a file was moved to different paths
 * in the folder and in the cloud.
 */
export function lostContents(sides: Sides, plan: SyncPlan): Set<string> {
  const removed = removedContents(sides, plan);
  return removedFromBoth(removed, [
    ...plan.downloads.flatMap(({ file, keepAsCopy = file }) => [file, keepAsCopy]),
    ...sides.scan.files.filter(({ path }) => !removed.fromFolder.has(path)),
  ]);
}

/**
 * Returns the contents of local files that this sync replaces or deletes, and that the cloud may not have until the
 * uploads have arrived.
 */
export function contentsToArrive({ cloud }: Sides, removed: RemovedContents): Set<string> {
  const unchanged = [...cloud.values()].filter(({ path }) => !removed.fromCloud.has(path));
  return removedFromBoth(removed, unchanged);
}

/** Returns a function that checks whether the sync removes a file's content from another path. */
export function otherCopyMatcher({ fromCloud, fromFolder }: RemovedContents) {
  const pathsOf = new Map<string, Set<string>>();
  for (const [path, sha256] of [...fromCloud, ...fromFolder])
    if (sha256) pathsOf.set(sha256, (pathsOf.get(sha256) ?? new Set()).add(path));
  return (path: string, sha256: string): boolean => {
    const paths = pathsOf.get(sha256);
    return paths !== undefined && (paths.size > 1 || !paths.has(path));
  };
}
