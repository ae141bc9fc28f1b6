import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { randomUuid } from '#base/random.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import type { SyncPlan, Upload } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';

export const changesPerCommit = 500;

/** Sends changes of files to the cloud, and removes the accepted contents from `notYetInCloud`. */
export async function commit(run: SyncRun, changes: SnapshotChangeInput[]) {
  const { api, options, projectId } = run.access;
  const { deviceId, newKey = randomUuid } = options;
  const done = await api.commitSnapshot(projectId, deviceId, newKey(), changes);
  run.setCloudState(done.state);
  for (const { sha256 } of done.written) run.notYetInCloud.delete(sha256);
  return done;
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
  const { access, baseline } = run;
  const settled = new Set<string>();
  const changes: SnapshotChangeInput[] = [
    ...uploads.map(({ file: { path, sha256, sizeBytes }, base }) => ({
      path,
      base_version_id: base,
      put: { sha256, size_bytes: sizeBytes },
    })),
    ...deletions.map(({ path, base }) => ({ path, base_version_id: base })),
  ];
  for (const [index, part] of splitIntoChunks(changes, changesPerCommit).entries()) {
    access.report('committing', index * changesPerCommit, changes.length);
    await Promise.all(part.map(({ path, put }) => baseline.beforeSending(path, put?.sha256 ?? '')));
    const { written, deleted_paths } = await commit(run, part);
    for (const file of written) {
      settled.add(file.path);
      run.agree(file.path, file);
      if (run.localFiles.get(file.path) === file.sha256) access.summary.uploaded += 1;
    }
    for (const path of deleted_paths) {
      settled.add(path);
      run.agree(path);
    }
    access.summary.deletedCloud += deleted_paths.length;
    for (const { path } of part) {
      if (settled.has(path)) continue;
      baseline.afterRefusal(path);
      access.fail(path);
    }
    await baseline.flush();
  }
  return settled;
}
