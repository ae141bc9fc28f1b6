import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import { changesPerCommit, commit } from './commitChanges.ts';
import type { CloudFile, SyncPlan } from './syncPlan.ts';
import { findFreeCopy, isConflictCopy } from './conflictCopy.ts';
import { looseName } from './sameName.ts';
import { upload } from './sendChanges.ts';
import type { SyncRun } from './syncRun.ts';

type Downloads = SyncPlan['downloads'];

/**
 * Uploads conflicting local files under new names. Returns the downloads that no longer overwrite a change, including
 * the new copies.
 */
export async function setAside(run: SyncRun, downloads: Downloads): Promise<Downloads> {
  const { baseline, bridge, options, projectId, sides, summary } = run;
  const { takenNames } = sides;
  const keptAsCopies = downloads.flatMap(({ keepAsCopy }) =>
    keepAsCopy ? { file: keepAsCopy, base: '' } : [],
  );
  if (keptAsCopies.length === 0) return downloads;

  const arrived = await upload(run, keptAsCopies);
  const isFree = async (copy: string) =>
    !takenNames.has(looseName(copy)) && !(await bridge.exists(projectId, copy));
  // The copy may already exist, from an interrupted sync or from a member who had the same old file. Send the copy again
  // under the same name, to make sure that the cloud still has it.
  const arriving = downloads.filter(({ expectedLocalSha256 }) => !expectedLocalSha256);
  const copies = new Map<string, SnapshotChangeInput>();
  for (const { file } of arrived) {
    const left = arriving.find(
      ({ file: copy }) => copy.sha256 === file.sha256 && isConflictCopy(copy.path, file.path),
    );
    const path = left?.file.path ?? (await findFreeCopy(file.path, options.conflictLabel, isFree));
    if (path === undefined) continue;
    takenNames.add(looseName(path));
    const put = { sha256: file.sha256, size_bytes: file.sizeBytes };
    copies.set(file.path, { path, base_version_id: '', put });
  }
  const written = new Map<string, CloudFile>();
  for (const part of splitIntoChunks([...copies.values()], changesPerCommit))
    for (const file of (await commit(run, part)).written) written.set(file.path, file);
  summary.uploaded += written.size;

  const safe = new Set<string>();
  for (const { file } of arrived) {
    const copy = written.get(copies.get(file.path)?.path ?? '');
    if (copy) baseline.recordReplaceable(file.path, copy);
    if (copy) safe.add(file.path);
    else run.fail(file.path);
  }
  return [
    ...downloads.filter(({ file, keepAsCopy }) =>
      keepAsCopy ? safe.has(file.path) : !written.has(file.path),
    ),
    ...[...written.values()].map((file) => ({ file, expectedLocalSha256: '' })),
  ];
}
