import { ignoreMatcher } from './ignoreMatcher.ts';
import type { SyncSides } from './readSides.ts';
import type { SnapshotSyncOptions } from './syncAccess.ts';
import type { SyncPlan } from './syncPlan.ts';

interface Content {
  sha256: string;
}

const suspiciousCount = 10;

/**
 * Returns how many contents one side would lose in a sync, or 0 if this is only a small part. A large loss may mean
 * that the wrong disk is connected.
 */
function countMassDeletion(
  deleted: readonly Content[],
  remaining: readonly Content[],
  total: number,
): number {
  const remainingHashes = new Set(remaining.map(({ sha256 }) => sha256));
  const lost = deleted.filter(({ sha256 }) => !remainingHashes.has(sha256)).length;
  const isSuspicious = remaining.length === 0 || (lost >= suspiciousCount && lost * 2 >= total);
  return isSuspicious ? lost : 0;
}

/** Asks the user before a sync that may be a mistake. Returns whether the sync may change files. */
export async function confirmSync(
  { confirm, ignoreRules }: SnapshotSyncOptions,
  { scan, cloud, stored }: SyncSides,
  { uploads, downloads, cloudDeletions, localDeletions }: SyncPlan,
): Promise<boolean> {
  // The first sync uploads files for all members, but the user may have chosen the wrong folder.
  const transferred = [...uploads, ...downloads.filter(({ keepAsCopy }) => keepAsCopy)];
  const isFirst = stored.lastSyncAt === 0;
  if (isFirst && transferred.length > 0 && !(await confirm('giveToAll', transferred.length)))
    return false;

  // Another member may have removed a rule, but this user may still count on it to keep files private.
  const removedRules = stored.ignoreRules?.filter((rule) => !ignoreRules.includes(rule)) ?? [];
  const wasIgnored = ignoreMatcher(removedRules);
  const released = transferred.filter(({ file }) => wasIgnored(file.path)).length;
  if (released > 0 && !(await confirm('giveIgnored', released))) return false;

  const fromCloud = cloudDeletions.map(({ path }) => cloud.get(path)!);
  const lostForAll = countMassDeletion(fromCloud, scan.files, cloud.size);
  if (lostForAll > 0 && !(await confirm('deleteForAll', lostForAll))) return false;

  const fromFolder = localDeletions.map(({ expectedLocalSha256: sha256 }) => ({ sha256 }));
  const lostHere = countMassDeletion(fromFolder, [...cloud.values()], scan.files.length);
  return lostHere === 0 || confirm('removeHere', lostHere);
}
