import { countMassDeletion } from './countMassDeletion.ts';
import { ignoreMatcher } from './ignoreMatcher.ts';
import type { SyncSides } from './readSides.ts';
import type { SnapshotSyncOptions } from './syncAccess.ts';
import type { SyncPlan } from './syncPlan.ts';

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
