import { limitConcurrency } from '#base/limitConcurrency.ts';
import { documentLocksOf } from '#models/projects/projectPaths.ts';
import { prepareDownload } from './downloadFile.ts';
import { isInTheWayOf } from './sameName.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { Download, SyncPlan } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';

const downloadsAtOnce = 4;

/**
 * Names that Windows stores differently without an error: with a colon, with a dot or space at the end, or reserved for
 * a device.
 */
const changedByWindows = /:|[. ](\/|$)|(^|\/)(con|prn|aux|nul|com\d|lpt\d)([./]|$)/i;

/** Applies the changes in the cloud to the folder: downloads files, and deletes local files. */
export async function downloadChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const { baseline, notYetInCloud, options } = run;
  // Keep a local file whose content isn't in the cloud yet, because it may be the only copy.
  const isInCloud = ({ expectedLocalSha256: sha256 }: { expectedLocalSha256: string }) =>
    !notYetInCloud.has(sha256);
  const downloads = plan.downloads.filter(isInCloud);
  const localDeletions = plan.localDeletions.filter(isInCloud);
  const inTurn = limitConcurrency(downloadsAtOnce);
  const total = downloads.length + localDeletions.length;
  let done = 0;
  const reportProgress = () => run.report('downloading', (done += 1), total);
  const mustGoFirst = isInTheWayOf(downloads.map(({ file }) => file.path));

  /** Returns whether the folder now has the file. */
  async function download({ file, expectedLocalSha256 }: Download): Promise<boolean> {
    const { path } = file;
    // The next sync would not find the file under its name, and would delete it for all members.
    if (options.platform === 'windows' && changedByWindows.test(path)) return false;
    const isNew = !expectedLocalSha256;
    if (!isNew && (await isOpen(run, path))) return false;

    const pull = await prepareDownload(run, file, { expectedLocalSha256 });
    const { ok } = await baseline.changeLocalFile(path, pull);
    if (!ok) return false;
    // If the user has the old text open, don't record the new version as agreed. Otherwise, saving the old text would
    // overwrite the new one without a conflict.
    if (!isNew && (await isOpen(run, path))) baseline.recordReplaceable(path, file);
    else baseline.record(path, file);
    return true;
  }

  for (const deletion of localDeletions.filter(({ path }) => mustGoFirst(path))) {
    await deleteLocalFile(run, deletion);
    reportProgress();
  }
  await Promise.all(
    downloads.map(async (each) => {
      const { path } = each.file;
      const isDone = await inTurn(() => run.attempt(path, () => download(each)));
      // `attempt` has already reported an error, and returns undefined then.
      if (isDone === false) run.fail(path);
      reportProgress();
    }),
  );
  for (const deletion of localDeletions.filter(({ path }) => !mustGoFirst(path))) {
    await deleteLocalFile(run, deletion);
    reportProgress();
  }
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
