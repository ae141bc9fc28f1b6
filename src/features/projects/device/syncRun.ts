import type { SnapshotStateRecord } from '../snapshotRecords.ts';
import { BaselineWriter } from './baselineWriter.ts';
import type { SyncSides } from './readSides.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { BaselineEntry, FolderScan } from './syncBridge.ts';
import { Baseline } from './baseline.ts';
import { contentsToArrive, otherCopyMatcher, removedContents } from './lastCopies.ts';
import type { CloudFile, SyncPlan } from './syncPlan.ts';

const hashesOf = ({ files }: FolderScan) =>
  new Map(files.map(({ path, sha256 }) => [path, sha256]));

/** The state of a sync that is changing files. */
export class SyncRun {
  readonly baseline: Baseline;
  /** The hashes of the local files, by their path on the disk. */
  readonly diskFiles: ReadonlyMap<string, string>;
  /** The hashes of the local files, by their path in the cloud. */
  readonly localFiles: Map<string, string>;
  readonly skipped: ReadonlySet<string>;
  /**
   * The names of all files, in the form of `looseName`. A conflict copy must get another name. Otherwise the copy would
   * not reach the other members, or would later be taken for their file.
   */
  readonly takenNames: Set<string>;
  /**
   * Hashes of contents that the cloud may not have yet. Local files with such a content must not be replaced or
   * deleted.
   */
  readonly notYetInCloud: Set<string>;
  #revision: number;

  constructor(
    readonly access: SyncAccess,
    { diskScan, scan, skipped, cloud, state, baseline, stored, takenNames }: SyncSides,
    plan: SyncPlan,
  ) {
    this.diskFiles = hashesOf(diskScan);
    this.localFiles = hashesOf(scan);
    this.skipped = skipped;
    this.takenNames = takenNames;
    this.#revision = state.revision;
    const removed = removedContents({ scan, cloud }, plan);
    this.notYetInCloud = contentsToArrive({ scan, cloud }, removed);

    const writer = new BaselineWriter(access.bridge, access.projectId);
    this.baseline = new Baseline(writer, baseline, otherCopyMatcher(removed));
    // Leave out local files with a content in `notYetInCloud`. They stay unchanged if the cloud doesn't get this
    // content.
    const changing = new Set(removed.fromCloud.keys());
    for (const [path, sha256] of removed.fromFolder)
      if (!this.notYetInCloud.has(sha256 ?? '')) changing.add(path);
    this.baseline.prepare(stored, changing);
    for (const { path, file } of plan.agreed) this.agree(path, file);
  }

  /** Stores the current state of the project's files in the cloud. */
  setCloudState(state: SnapshotStateRecord): void {
    this.#revision = state.revision;
    this.access.summary.state = state;
  }

  entryOf({ version_id: versionId, sha256 }: CloudFile): BaselineEntry {
    return { versionId, sha256, revision: this.#revision };
  }

  agree(path: string, file?: CloudFile): void {
    this.baseline.afterAgreement(path, file && this.entryOf(file));
  }
}
