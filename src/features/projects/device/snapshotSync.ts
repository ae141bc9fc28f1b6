import { compareSnapshot } from './compareSnapshot.ts';
import { confirmSync } from './confirmSync.ts';
import { downloadChanges } from './downloadChanges.ts';
import { copyLocalVersions } from './keepBothVersions.ts';
import { listSnapshotConsistently } from './listSnapshot.ts';
import { readSides, type SyncSides } from './readSides.ts';
import { looseName } from './sameName.ts';
import { scanFolder } from './scanFolder.ts';
import { sendChanges } from './sendChanges.ts';
import { type SnapshotSyncOptions, SyncAccess } from './syncAccess.ts';
import type { SyncPlan } from './syncPlan.ts';
import type { SnapshotSyncSummary } from './syncReport.ts';
import { setCloudState, startRun, type SyncRun } from './syncRun.ts';

/**
 * Syncs a project's folder with the project's files in the cloud. Never deletes the only copy of a text. Returns
 * undefined if the user declines the sync.
 */
export async function syncProjectSnapshot(
  projectId: string,
  options: SnapshotSyncOptions,
): Promise<SnapshotSyncSummary | undefined> {
  const bridge = await options.bridge.begin(projectId);
  const access = new SyncAccess(projectId, { ...options, bridge });
  const sides = await readSides(access);
  const plan = planSync(access, sides);
  if (!(await confirmSync(options, sides, plan))) return undefined;

  const run = await startRun(access, sides, plan);
  try {
    const downloads = await copyLocalVersions(run, plan.downloads);
    await sendChanges(run, plan);
    await downloadChanges(run, { ...plan, downloads });
    // All changes are already recorded, so an error in this last check doesn't matter.
    await recordPostponedFiles(run).catch(() => undefined);
  } finally {
    // Write the baseline before the sync ends. A later write could describe files that the next sync is already
    // changing.
    await run.baseline.flush();
  }
  await bridge.updateBaseline(projectId, [], Date.now(), options.ignoreRules);
  access.report('done');
  return access.summary;
}

const endingOf = (path: string): string => /\.[^./]*$/.exec(path)?.[0].toLowerCase() ?? '';

/** Plans the sync, and adds to its result which files are in conflict or can't be synced. */
function planSync({ summary }: SyncAccess, sides: SyncSides): SyncPlan {
  const { diskScan, scan, state, takenNames } = sides;
  const plan = compareSnapshot(sides);
  const conflicts = [...plan.uploads, ...plan.downloads]
    .flatMap(({ file, keepAsCopy }) => (keepAsCopy ? [file.path] : []))
    .toSorted();
  const { tooLarge, truncated } = scan;
  Object.assign(summary, { state, tooLarge, truncated, conflicts });

  const neverSent = diskScan.movedToICloud.filter((path) => !takenNames.has(looseName(path)));
  // A file that a Mac has moved to iCloud may be a renamed file, whose old name now seems deleted. So delete no files
  // with the same extension in the cloud.
  const endings = new Set(neverSent.map(endingOf));
  const isKept = ({ path }: { path: string }) => endings.has(endingOf(path));
  const keptDeletions = plan.cloudDeletions.filter(isKept);
  summary.failed.push(...neverSent, ...keptDeletions.map(({ path }) => path));
  return { ...plan, cloudDeletions: plan.cloudDeletions.filter((each) => !isKept(each)) };
}

/**
 * Adds files to the baseline that it didn't contain during the sync, because they might have become the last copy of
 * their text. Files that no longer exist on both sides are left out.
 */
async function recordPostponedFiles(run: SyncRun): Promise<void> {
  const { baseline, bridge, projectId, sides } = run;
  if (baseline.postponed.size === 0) return;
  const { files, truncated } = await scanFolder(run);
  const { files: cloud, state } = await listSnapshotConsistently(run.api, projectId);
  setCloudState(run, state);
  const names = new Set(files.map(({ path }) => looseName(path)));
  const here = new Set(files.map(({ path, sha256 }) => sha256 + looseName(path)));
  for (const [path, sha256] of baseline.postponed) {
    // The first scan may have missed a file only because it was just being created. So check whether the second scan
    // has missed it, too.
    const isUnseen =
      !names.has(looseName(path)) &&
      (truncated || (sides.skipped.has(path) && (await bridge.exists(projectId, path))));
    const isHere = isUnseen || here.has(sha256 + looseName(path));
    const file = cloud.get(path);
    if (isHere && file?.sha256 === sha256) baseline.recordPostponed(file);
  }
}
