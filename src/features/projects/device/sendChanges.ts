import { commitChanges } from './commitChanges.ts';
import { copyCloudVersions } from './keepBothVersions.ts';
import { isInTheWayOf, looseName } from './sameName.ts';
import { scanFolder } from './scanFolder.ts';
import type { FolderScan } from './syncBridge.ts';
import type { SyncPlan } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';
import { uploadContents } from './uploadContents.ts';

type Changes = Pick<SyncPlan, 'uploads' | 'cloudDeletions'>;

/** Sends the changes in the folder to the cloud. */
export async function sendChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const arrived = await uploadContents(run, plan.uploads);
  if (arrived.length + plan.cloudDeletions.length === 0) return;
  const { uploads, cloudDeletions } = await rescan(run, { ...plan, uploads: arrived });
  const mustGoFirst = isInTheWayOf(uploads.map(({ file }) => file.path));
  // Copy the cloud's version of a file that has changed on both sides, before the upload replaces this version.
  const { acceptedCopies, otherUploads } = await copyCloudVersions(run, uploads);
  // A new file may need the name of a deleted file, for example with other capital letters. Delete that file first.
  const deletedFirst = cloudDeletions.filter(({ path }) => mustGoFirst(path));
  const accepted = await commitChanges(run, otherUploads, deletedFirst);

  // A file that seems deleted may have been renamed. So delete the old file in the cloud only after all new files have
  // arrived.
  const isInCloud = (path: string) => acceptedCopies.has(path) || accepted.has(path);
  if (!plan.uploads.every(({ file, base }) => base || isInCloud(file.path))) return;
  const deletedLast = cloudDeletions.filter(({ path }) => !mustGoFirst(path));
  await commitChanges(run, [], deletedLast);
}

const hashesOf = ({ files }: FolderScan) =>
  new Map(files.map(({ path, sha256 }) => [path, sha256]));

/** Scans the folder again, and leaves out files that have changed since the first scan. */
async function rescan(run: SyncRun, { uploads, cloudDeletions }: Changes): Promise<Changes> {
  const before = hashesOf(run.sides.diskScan);
  const now = hashesOf(await scanFolder(run));
  const changed = new Set(
    [...before.keys(), ...now.keys()]
      .filter((path) => before.get(path) !== now.get(path))
      .map(looseName),
  );
  const present = new Set([...now.keys()].map(looseName));
  const isChanged = (path: string) => changed.has(looseName(path));
  const paths = [
    ...uploads.map(({ file }) => file.path),
    ...cloudDeletions.map(({ path }) => path),
  ];
  for (const path of paths) if (isChanged(path) && present.has(looseName(path))) run.fail(path);
  return {
    uploads: uploads.filter(({ file }) => !isChanged(file.path)),
    cloudDeletions: cloudDeletions.filter(({ path }) => !isChanged(path)),
  };
}
