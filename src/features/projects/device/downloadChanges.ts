import { limitConcurrency } from '#base/limitConcurrency.ts';
import { documentLocksOf } from '#models/projects/projectPaths.ts';
import { commitChanges } from './commitChanges.ts';
import { nameForAnyDisk } from './diskNames.ts';
import { prepareDownload } from './downloadFile.ts';
import { downloadCopy } from './keepBothVersions.ts';
import { planNameCollisions } from './planNameCollisions.ts';
import { looseName } from './sameName.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { CloudFile, Download, SyncPlan } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';

const downloadsAtOnce = 4;

/** Applies the changes in the cloud to the folder: downloads files, and deletes local files. */
export async function downloadChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const { baseline, localFiles, notYetInCloud, options, sides } = run;
  // Keep a local file whose content isn't in the cloud yet, because it may be the only copy.
  const isInCloud = ({ expectedLocalSha256: sha256 }: { expectedLocalSha256: string }) =>
    !notYetInCloud.has(sha256);
  const downloads = plan.downloads.filter(isInCloud);
  const localDeletions = plan.localDeletions.filter(isInCloud);
  const inTurn = limitConcurrency(downloadsAtOnce);
  const total = downloads.length + localDeletions.length;
  let done = 0;
  const reportProgress = () => run.report('downloading', (done += 1), total);
  const arriving = downloads.map(({ file }) => file.path);
  const present = [...localFiles.keys(), ...sides.skipped];
  const { mustGoFirst, hasCollided, blockedAt } = planNameCollisions(arriving, present);

  async function download({ file, expectedLocalSha256 }: Download) {
    const { path } = file;
    const isNew = !expectedLocalSha256;
    if (!isNew && (await isOpen(run, path))) return 'notPossibleNow';
    const isUnusual = nameForAnyDisk(path) !== path;
    // Windows stores a file under a different name if the name has a colon or ends with a dot.
    const isHidden = isUnusual && options.platform === 'windows';
    if (isHidden || (await isFile(run, blockedAt(path)))) return 'needsOtherName';

    const pull = await prepareDownload(run, file, { expectedLocalSha256 });
    const result = await baseline.changeLocalFile(path, pull);
    if (!result.ok) {
      const isNameRefused = isUnusual || hasCollided(path, result.failure);
      return isNew && isNameRefused ? 'needsOtherName' : 'notPossibleNow';
    }
    // If the user has the old text open, don't record the new version as agreed. Otherwise, saving the old text would
    // overwrite the new one without a conflict.
    if (!isNew && (await isOpen(run, path))) baseline.recordReplaceable(path, file);
    else baseline.record(path, file);
    return 'done';
  }

  for (const deletion of localDeletions.filter(({ path }) => mustGoFirst(path))) {
    await deleteLocalFile(run, deletion);
    reportProgress();
  }
  const colliding: CloudFile[] = [];
  await Promise.all(
    downloads.map(async (each) => {
      const { file } = each;
      const result = await inTurn(() => run.attempt(file.path, () => download(each)));
      if (result === 'notPossibleNow') run.fail(file.path);
      if (result === 'needsOtherName') colliding.push(file);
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
  const { baseline, bridge, localFiles, projectId, summary } = run;
  if (await isOpen(run, path)) {
    run.fail(path);
    return;
  }
  const { ok } = await baseline.changeLocalFile(path, () =>
    bridge.trash(projectId, path, expectedLocalSha256),
  );
  if (ok) {
    localFiles.delete(path);
    summary.deletedLocal += 1;
  } else run.fail(path);
}

/** Whether a file has the name that is needed for a folder. */
async function isFile({ bridge, localFiles, projectId }: SyncRun, folder?: string) {
  if (folder === undefined) return false;
  const paths = [...localFiles.keys()];
  if (!paths.some((path) => looseName(path) === looseName(folder))) return false;
  const isFolder = paths.some((path) => path.startsWith(`${folder}/`));
  return !isFolder && bridge.exists(projectId, folder);
}

/**
 * Renames a file in the folder and in the cloud, because this disk doesn't allow its name or already has a file with
 * this name.
 */
async function rename(run: SyncRun, file: CloudFile, blockedAt?: string): Promise<void> {
  const { path, version_id: base } = file;
  const renamed = { ...file, path: nameForAnyDisk(path) };
  // Don't move a document that is open. The next sync tries again.
  if (await isOpen(run, blockedAt ?? renamed.path)) {
    run.fail(path);
    return;
  }
  const copy = await downloadCopy(run, renamed, blockedAt);
  if (!copy) return;
  const accepted = await commitChanges(run, [copy], []);
  if (accepted.has(copy.file.path)) await commitChanges(run, [], [{ path, base }]);
  run.summary.renamed.push(path);
}
