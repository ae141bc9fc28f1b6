import type { SnapshotStateRecord } from '../snapshotRecords.ts';
import { Baseline } from './baseline.ts';
import { BaselineWriter } from './baselineWriter.ts';
import { contentsToArrive, otherCopyMatcher, removedContents } from './lastCopies.ts';
import type { SyncSides } from './readSides.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { SyncPlan } from './syncPlan.ts';

/** A sync that is changing files. */
export interface SyncRun extends SyncAccess {
  readonly sides: SyncSides;
  readonly baseline: Baseline;
  /** The hashes of the local files, by their path in the cloud. */
  readonly localFiles: Map<string, string>;
  /**
   * Hashes of contents that the cloud may not have yet. Local files with such a content must not be replaced or
   * deleted.
   */
  readonly notYetInCloud: Set<string>;
}

/**
 * Returns the sync in a state in which it may change files: the stored baseline has no entries that are invalid or must
 * be postponed.
 */
export async function startRun(
  access: SyncAccess,
  sides: SyncSides,
  plan: SyncPlan,
): Promise<SyncRun> {
  const removed = removedContents(sides, plan);
  const notYetInCloud = contentsToArrive(sides, removed);
  // Leave out local files with a content in `notYetInCloud`. They stay unchanged if the cloud doesn't get this content.
  const changing = new Set(removed.fromCloud.keys());
  for (const [path, sha256] of removed.fromFolder)
    if (!notYetInCloud.has(sha256 ?? '')) changing.add(path);

  const writer = new BaselineWriter(access.bridge, access.projectId);
  const { revision } = sides.state;
  const baseline = new Baseline(writer, sides.baseline, otherCopyMatcher(removed), revision);
  baseline.prepare(sides.stored, changing);
  for (const { path, file } of plan.agreed) baseline.record(path, file);
  await baseline.flush();

  const localFiles = new Map(sides.scan.files.map(({ path, sha256 }) => [path, sha256]));
  // A copy of `access` would lose its getter `api`, which checks the session before each request.
  return Object.assign(access, { sides, baseline, localFiles, notYetInCloud });
}

/** Stores the current state of the project's files in the cloud. */
export function setCloudState({ baseline, summary }: SyncRun, state: SnapshotStateRecord): void {
  baseline.revision = state.revision;
  summary.state = state;
}
