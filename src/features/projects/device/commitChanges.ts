/*
 * Sends the uploads and deletions of a sync plan to the cloud in batches, one after the other.
 * Each batch goes through the baseline, which stores the requested changes before `commit` sends
 * them and records the accepted ones afterwards. The results are collected in the shared `run`:
 * its summary, its failed paths and the contents that the cloud still lacks.
 */
import { randomUuid } from '#base/random.ts';
import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import type { SyncPlan, Upload } from './syncPlan.ts';
import { setCloudState, type SyncRun } from './syncRun.ts';

export const changesPerCommit = 500;

/** Sends changes of files to the cloud, and removes the accepted contents from `notYetInCloud`. */
export async function commit(run: SyncRun, changes: SnapshotChangeInput[]) {
  const { api, notYetInCloud, options, projectId } = run;
  const { deviceId, newKey = randomUuid } = options;
  const accepted = await api.commitSnapshot(projectId, deviceId, newKey(), changes);
  setCloudState(run, accepted.state);
  for (const { sha256 } of accepted.written) notYetInCloud.delete(sha256);
  return accepted;
}

/**
 * Sends all changes of files to the cloud, in several requests. Returns the paths where the cloud now has the wanted
 * content.
 */
export async function commitChanges(
  run: SyncRun,
  uploads: readonly Upload[],
  deletions: SyncPlan['cloudDeletions'],
): Promise<Set<string>> {
  const { baseline, localFiles, summary } = run;
  const acceptedPaths = new Set<string>();
  const changes: SnapshotChangeInput[] = [
    ...uploads.map(({ file: { path, sha256, sizeBytes }, base }) => ({
      path,
      base_version_id: base,
      put: { sha256, size_bytes: sizeBytes },
    })),
    ...deletions.map(({ path, base }) => ({ path, base_version_id: base })),
  ];
  // The batches run in sequence, so an error ends the loop while earlier batches stay committed.
  // With 1200 changes, there are three batches, reported as 0, 500 and 1000 of 1200.
  for (const [index, part] of splitIntoChunks(changes, changesPerCommit).entries()) {
    run.report('committing', index * changesPerCommit, changes.length);
    const accepted = await baseline.changeCloudFiles(part, () => commit(run, part));
    for (const { path, sha256 } of accepted.written) {
      acceptedPaths.add(path);
      // Counts a file only if the cloud received exactly the content that `localFiles` has for
      // this path.
      if (localFiles.get(path) === sha256) summary.uploaded += 1;
    }
    for (const path of accepted.deleted_paths) acceptedPaths.add(path);
    summary.deletedCloud += accepted.deleted_paths.length;
    // A path that was neither written nor deleted was refused, and `changeCloudFiles` has already
    // restored its baseline entry.
    for (const { path } of part) if (!acceptedPaths.has(path)) run.fail(path);
  }
  return acceptedPaths;
}
