import { isBelow, isLocalFile } from '#models/projects/projectPaths.ts';
import { downloadChanges } from './downloadChanges.ts';
import { compareSnapshot } from './compareSnapshot.ts';
import { type CloudFile, type SyncPlan, takenAway, takenFromBoth } from './syncPlan.ts';
import { listSnapshotConsistently } from './listSnapshot.ts';
import { countMassDeletion } from './countMassDeletion.ts';
import { ignoreMatcher } from './ignoreMatcher.ts';
import { matchNames } from './matchNames.ts';
import { looseName } from './sameName.ts';
import { removeStrayFiles } from './removeStrayFiles.ts';
import { sendChanges } from './sendChanges.ts';
import { setAside } from './setAside.ts';
import type { FolderScan } from './syncBridge.ts';
import { SnapshotSyncError, type SnapshotSyncSummary } from './syncReport.ts';
import { isRestored, settleNotes, SyncNotes } from './syncNotes.ts';
import { type SnapshotSyncOptions, SyncRun } from './syncRun.ts';

/**
 * Syncs a project's folder with the project's files in the cloud. Never deletes the only copy of a text. Returns
 * undefined if the user declines the sync.
 */
export async function syncProjectSnapshot(
  projectId: string,
  options: SnapshotSyncOptions,
): Promise<SnapshotSyncSummary | undefined> {
  const bridge = await options.bridge.begin(projectId);
  const run = new SyncRun(projectId, { ...options, bridge });
  const plan = await compare(run);
  if (!plan) return undefined;
  try {
    const downloads = await setAside(run, plan.downloads);
    await sendChanges(run, plan);
    await downloadChanges(run, { ...plan, downloads });
    // All changes are already recorded, so an error in this last check doesn't matter.
    await noteCopies(run).catch(() => undefined);
  } finally {
    // Write the baseline before the sync ends. A later write could describe files that the next sync is already
    // changing.
    await run.notes.flush();
  }
  await bridge.updateBaseline(projectId, [], Date.now());
  run.report('done');
  return run.summary;
}

const endingOf = (path: string): string => /\.[^./]*$/.exec(path)?.[0].toLowerCase() ?? '';

/** Plans the sync. Returns undefined if the user declines it. */
async function compare(run: SyncRun): Promise<SyncPlan | undefined> {
  const { bridge, projectId, options } = run;
  run.report('scanning');
  const stored = await bridge.baseline(projectId);
  await removeStrayFiles(run, stored.entries);
  const found = await run.scan();
  run.report('comparing');
  const { files: cloud, state } = await listSnapshotConsistently(run.api, projectId);
  const hasNotes = Object.keys(stored.entries).length > 0;
  if (cloud.size === 0 && (state.file_count > 0 || (state.revision === 0 && hasNotes)))
    throw new SnapshotSyncError('projects.cloud.noList');
  for (const path of cloud.keys()) if (isLocalFile(path) || !isBelow(path)) cloud.delete(path);
  const notes = settleNotes(stored, cloud, {
    revision: state.revision,
    deviceName: options.deviceName,
  });
  const { scan, leftOut, outdated } = await matchNames({
    scan: found,
    movedOut: found.movedOut,
    cloud: [...cloud.keys()],
    known: new Set(notes.keys()),
    isIgnored: ignoreMatcher(options.ignoreRules),
    exists: (path) => bridge.exists(projectId, path),
  });
  for (const path of outdated) notes.delete(path);
  const plan = compareSnapshot({
    scan,
    cloud,
    notes,
    leftOut,
    isRestored: isRestored(stored, state),
  });

  run.setCloudState(state);
  run.found = new Map(found.files.map(({ path, sha256 }) => [path, sha256]));
  run.scanned = new Map(scan.files.map(({ path, sha256 }) => [path, sha256]));
  run.leftOut = leftOut;
  run.taken = new Set([...cloud.keys(), ...notes.keys(), ...run.scanned.keys()].map(looseName));
  const neverSent = found.movedOut.filter((path) => !run.taken.has(looseName(path)));
  for (const path of neverSent) run.fail(path);
  // A file that a Mac has moved to iCloud may be a renamed file, whose old name now seems deleted. So delete no files
  // with the same extension in the cloud.
  const endings = neverSent.map(endingOf);
  const isGone = ({ path }: { path: string }) => !endings.includes(endingOf(path));
  for (const each of plan.cloudDeletions) if (!isGone(each)) run.fail(each.path);
  plan.cloudDeletions = plan.cloudDeletions.filter(isGone);
  const { tooLarge, truncated } = scan;
  const conflicts = [...plan.uploads, ...plan.downloads]
    .flatMap(({ file, rival }) => (rival ? [file.path] : []))
    .toSorted();
  Object.assign(run.summary, { tooLarge, truncated, conflicts });
  const isFirst = stored.lastSyncAt === 0;
  if (isFirst && !(await mayGive(run, plan))) return undefined;
  if (!(await mayTakeAway(run, plan, scan, cloud))) return undefined;

  run.notes = new SyncNotes(
    (changes) => bridge.updateBaseline(projectId, changes, 0),
    notes,
    stored,
  );
  const taken = takenAway({ scan, cloud }, plan);
  run.onlySent = takenFromBoth(
    taken,
    [...cloud.values()].filter(({ path }) => !taken.fromCloud.has(path)),
  );
  run.notes.holdBack(taken, run.onlySent);
  for (const { path, file } of plan.agreed) run.agree(path, file);
  // Remove invalid baseline entries before any file is changed.
  await run.notes.flush();
  return plan;
}

/** Asks before the first sync uploads files for all members, because the user may have chosen the wrong folder. */
async function mayGive({ options }: SyncRun, { uploads, downloads }: SyncPlan): Promise<boolean> {
  const count = uploads.length + downloads.filter(({ rival }) => rival).length;
  return count === 0 || options.confirm('giveToAll', count);
}

async function mayTakeAway(
  { options: { confirm } }: SyncRun,
  { cloudDeletions, localDeletions }: SyncPlan,
  { files }: FolderScan,
  cloud: ReadonlyMap<string, CloudFile>,
): Promise<boolean> {
  const listed = [...cloud.values()];
  const fromCloud = cloudDeletions.map(({ path }) => cloud.get(path)!);
  const fromFolder = localDeletions.map(({ expectedLocalSha256: sha256 }) => ({ sha256 }));
  const lostForAll = countMassDeletion(fromCloud, files, cloud.size);
  if (lostForAll > 0 && !(await confirm('deleteForAll', lostForAll))) return false;
  const lostHere = countMassDeletion(fromFolder, listed, files.length);
  return lostHere === 0 || confirm('removeHere', lostHere);
}

/**
 * Checks the copies of contents that this sync has removed from other paths. Only copies that still exist on both sides
 * get a baseline entry.
 */
async function noteCopies(run: SyncRun): Promise<void> {
  const { bridge, leftOut, notes, projectId } = run;
  if (notes.copies.size === 0) return;
  const { files, truncated } = await run.scan();
  const { files: cloud, state } = await listSnapshotConsistently(run.api, projectId);
  run.setCloudState(state);
  const names = new Set(files.map(({ path }) => looseName(path)));
  const here = new Set(files.map(({ path, sha256 }) => sha256 + looseName(path)));
  for (const [path, sha256] of notes.copies) {
    // The first scan may have missed a file only because it was just being created. So check whether the second scan
    // has missed it, too.
    const isUnseen =
      !names.has(looseName(path)) &&
      (truncated || (leftOut.has(path) && (await bridge.exists(projectId, path))));
    const isHere = isUnseen || here.has(sha256 + looseName(path));
    const file = cloud.get(path);
    if (isHere && file?.sha256 === sha256) notes.note(path, run.entryOf(file));
  }
}
