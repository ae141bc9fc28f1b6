import { isBelow, isLocalFile } from '#models/projects/projectPaths.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';
import { ignoreMatcher } from './ignoreMatcher.ts';
import { listSnapshotConsistently } from './listSnapshot.ts';
import { matchNames } from './matchNames.ts';
import { looseName } from './sameName.ts';
import { type SharedScan, scanFolder } from './scanFolder.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { FolderScan } from './syncBridge.ts';
import type { CloudFile } from './syncPlan.ts';
import { SnapshotSyncError } from './syncReport.ts';
import {
  isRestored,
  type BaselineEntries,
  validBaseline,
  type StoredBaseline,
} from './validBaseline.ts';

/** The files of a project in the folder, in the cloud and in the baseline. */
export interface SyncSides {
  /** The files in the folder, with their names on the disk. */
  diskScan: SharedScan;
  /** The files in the folder, with their names in the cloud. */
  scan: FolderScan;
  /** Paths that this sync skips if the scan hasn't found them. */
  skipped: ReadonlySet<string>;
  cloud: ReadonlyMap<string, CloudFile>;
  state: SnapshotStateRecord;
  /** Set when the cloud was reset to an earlier state, so that the folder has the newer files. */
  isRestored: boolean;
  /** The baseline as the shell has stored it. */
  stored: StoredBaseline;
  /** The entries of the baseline that are still valid. */
  baseline: BaselineEntries;
  /**
   * The names of all files, in the form of `looseName`. A conflict copy must get another name. Otherwise the copy would
   * not reach the other members, or would later be taken for their file.
   */
  takenNames: Set<string>;
}

/**
 * Stores new ignore rules at once, because the sync may be interrupted. If somebody removes such a rule before the next
 * sync, the user must still be asked before the ignored files are uploaded.
 */
async function storeNewRules(
  { bridge, options, projectId }: SyncAccess,
  { ignoreRules = [] }: StoredBaseline,
): Promise<void> {
  const added = options.ignoreRules.filter((rule) => !ignoreRules.includes(rule));
  if (added.length > 0) await bridge.updateBaseline(projectId, [], 0, [...ignoreRules, ...added]);
}

/** Reads what a sync has to compare. */
export async function readSides(access: SyncAccess): Promise<SyncSides> {
  const { bridge, options, projectId } = access;
  access.report('scanning');
  const stored = await bridge.baseline(projectId);
  await storeNewRules(access, stored);
  const diskScan = await scanFolder(access);

  access.report('comparing');
  const { files: cloud, state } = await listSnapshotConsistently(access.api, projectId);
  const hasBaseline = Object.keys(stored.entries).length > 0;
  // With an empty list, this sync would delete the files in the folder. So stop if the cloud should have files.
  if (cloud.size === 0 && (state.file_count > 0 || (state.revision === 0 && hasBaseline)))
    throw new SnapshotSyncError('projects.cloud.noList');
  // Don't download files that belong to another computer, or whose path leads out of the folder.
  for (const path of cloud.keys()) if (isLocalFile(path) || !isBelow(path)) cloud.delete(path);
  const { revision } = state;
  const baseline = validBaseline(stored, cloud, { revision, deviceName: options.deviceName });

  const { scan, skipped, outdated } = await matchNames({
    scan: diskScan,
    movedToICloud: diskScan.movedToICloud,
    cloud: [...cloud.keys()],
    known: new Set(baseline.keys()),
    isIgnored: access.isIgnored,
    wasIgnored: ignoreMatcher(stored.ignoreRules ?? []),
    exists: (path) => bridge.exists(projectId, path),
  });
  for (const path of outdated) baseline.delete(path);
  const paths = [...cloud.keys(), ...baseline.keys(), ...scan.files.map(({ path }) => path)];
  return {
    diskScan,
    scan,
    skipped,
    cloud,
    state,
    isRestored: isRestored(stored, state),
    stored,
    baseline,
    takenNames: new Set(paths.map(looseName)),
  };
}
