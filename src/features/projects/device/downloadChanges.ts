import { limitConcurrency } from '#base/limitConcurrency.ts';
import { documentLocksOf } from '#models/projects/projectPaths.ts';
import { commitChanges } from './commitChanges.ts';
import type { CloudFile, SyncPlan } from './syncPlan.ts';
import { nameForAnyDisk } from './diskNames.ts';
import { fetchCopy, fetchFile } from './fetchFile.ts';
import { planNameCollisions } from './planNameCollisions.ts';
import { looseName } from './sameName.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { SyncRun } from './syncRun.ts';

const downloadsAtOnce = 4;

/** Applies the changes in the cloud to the folder: downloads files, and deletes local files. */
export async function downloadChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const { access, baseline } = run;
  // Keep a local file whose content isn't in the cloud yet, because it may be the only copy.
  const isInCloud = ({ expectedLocalSha256: sha256 }: { expectedLocalSha256: string }) =>
    !run.notYetInCloud.has(sha256);
  const downloads = plan.downloads.filter(isInCloud);
  const localDeletions = plan.localDeletions.filter(isInCloud);
  const inTurn = limitConcurrency(downloadsAtOnce);
  const total = downloads.length + localDeletions.length;
  let done = 0;
  const reportProgress = () => access.report('downloading', (done += 1), total);
  const arriving = downloads.map(({ file }) => file.path);
  const present = [...run.localFiles.keys(), ...run.skipped];
  const { mustGoFirst, hasCollided, blockedAt } = planNameCollisions(arriving, present);
  const colliding: CloudFile[] = [];

  async function download({ file, expectedLocalSha256 }: SyncPlan['downloads'][number]) {
    const { path } = file;
    if (expectedLocalSha256 && (await isOpen(access, path))) {
      access.fail(path);
      return;
    }
    const isUnusual = nameForAnyDisk(path) !== path;
    // Windows stores a file under a different name if the name has a colon or ends with a dot.
    const isHidden = isUnusual && access.options.platform === 'windows';
    if (isHidden || (await isFile(run, blockedAt(path)))) {
      colliding.push(file);
      return;
    }
    const begin = () => baseline.beforeFolderChange(path);
    const outcome = await fetchFile(run, file, { expectedLocalSha256 }, begin);
    if (outcome.ok) {
      // If the user has the old text open, don't record the new version as agreed. Otherwise, saving the old text would
      // overwrite the new one without a conflict.
      if (expectedLocalSha256 && (await isOpen(access, path)))
        baseline.recordReplaceable(path, run.entryOf(file));
      else run.agree(path, file);
      return;
    }
    baseline.afterRefusal(path);
    const needsOtherName = isUnusual || hasCollided(path, outcome.failure);
    if (!expectedLocalSha256 && needsOtherName) colliding.push(file);
    else access.fail(path);
  }

  for (const deletion of localDeletions.filter(({ path }) => mustGoFirst(path))) {
    await deleteLocalFile(run, deletion);
    reportProgress();
  }
  await Promise.all(
    downloads.map(async (each) => {
      await inTurn(() => access.attempt(each.file.path, () => download(each)));
      reportProgress();
    }),
  );
  for (const deletion of localDeletions.filter(({ path }) => !mustGoFirst(path))) {
    await deleteLocalFile(run, deletion);
    reportProgress();
  }
  for (const file of colliding) await rename(run, file, blockedAt(nameForAnyDisk(file.path)));
}

/** Whether an application has the document open. The application could later save its old text over a new version. */
async function isOpen({ bridge, projectId }: SyncAccess, path: string): Promise<boolean> {
  const locks = documentLocksOf(path).map((lock) => bridge.exists(projectId, lock));
  return (await Promise.all(locks)).includes(true);
}

async function deleteLocalFile(
  run: SyncRun,
  { path, expectedLocalSha256 }: SyncPlan['localDeletions'][number],
): Promise<void> {
  const { access, baseline } = run;
  if (await isOpen(access, path)) {
    access.fail(path);
    return;
  }
  await baseline.beforeFolderChange(path);
  const { ok } = await access.bridge.trash(access.projectId, path, expectedLocalSha256);
  if (ok) {
    run.localFiles.delete(path);
    access.summary.deletedLocal += 1;
  } else {
    baseline.afterRefusal(path);
    access.fail(path);
  }
}

/** Whether a file has the name that is needed for a folder. */
async function isFile({ access, localFiles }: SyncRun, folder?: string): Promise<boolean> {
  if (folder === undefined) return false;
  const paths = [...localFiles.keys()];
  if (!paths.some((path) => looseName(path) === looseName(folder))) return false;
  const isFolder = paths.some((path) => path.startsWith(`${folder}/`));
  return !isFolder && access.bridge.exists(access.projectId, folder);
}

/**
 * Renames a file in the folder and in the cloud, because this disk doesn't allow its name or already has a file with
 * this name.
 */
async function rename(run: SyncRun, file: CloudFile, blockedAt?: string): Promise<void> {
  const { access } = run;
  const { path, version_id: base } = file;
  const renamed = { ...file, path: nameForAnyDisk(path) };
  // Don't move a document that is open. The next sync tries again.
  if (await isOpen(access, blockedAt ?? renamed.path)) {
    access.fail(path);
    return;
  }
  const copy = await fetchCopy(run, renamed, blockedAt);
  if (!copy) return;
  const settled = await commitChanges(run, [copy], []);
  if (settled.has(copy.file.path)) await commitChanges(run, [], [{ path, base }]);
  access.summary.renamed.push(path);
}
