import { limitConcurrency } from '#base/limitConcurrency.ts';
import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import { changesPerCommit, commit, commitChanges } from './commitChanges.ts';
import { findFreeCopy, isConflictCopy } from './conflictCopy.ts';
import { prepareDownload } from './downloadFile.ts';
import { looseName } from './sameName.ts';
import type { CloudFile, Download, Upload } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';
import { uploadContents } from './uploadContents.ts';

const copiesAtOnce = 4;

type Content = Pick<CloudFile, 'path' | 'sha256'>;

/** Whether a file is a conflict copy of the other one, left by an interrupted sync or made by another member. */
const isCopyOf = (copy: Content, file: Content): boolean =>
  copy.sha256 === file.sha256 && isConflictCopy(copy.path, file.path);

/**
 * Copies the cloud's versions of conflicting files, in the folder and in the cloud. Returns the paths of the copies
 * that the cloud has accepted, and the uploads that may follow. Uploads whose copy is missing wait for the next sync.
 */
export async function copyCloudVersions(run: SyncRun, uploads: readonly Upload[]) {
  const inTurn = limitConcurrency(copiesAtOnce);
  const copies = new Map<Upload, Upload | undefined>();
  await Promise.all(
    uploads.map(async (upload) => {
      const { keepAsCopy } = upload;
      if (!keepAsCopy) return;
      const existing = uploads.find(({ file, base }) => !base && isCopyOf(file, keepAsCopy));
      copies.set(upload, existing ?? (await inTurn(() => downloadCopy(run, keepAsCopy))));
    }),
  );
  const sentCopies = new Set([...copies.values()].filter((copy) => copy !== undefined));
  const acceptedCopies = await commitChanges(run, [...sentCopies], []);
  const isSafe = (upload: Upload) =>
    !upload.keepAsCopy || acceptedCopies.has(copies.get(upload)?.file.path ?? '');
  const otherUploads = uploads.filter((upload) => !sentCopies.has(upload) && isSafe(upload));
  return { acceptedCopies, otherUploads };
}

/**
 * Uploads conflicting local files under new names. Returns the downloads that no longer overwrite a change, including
 * the new copies.
 */
export async function copyLocalVersions(run: SyncRun, downloads: Download[]): Promise<Download[]> {
  const { baseline, bridge, options, projectId, sides, summary } = run;
  const { takenNames } = sides;
  const conflicting = downloads.flatMap(({ keepAsCopy }) =>
    keepAsCopy ? { file: keepAsCopy, base: '' } : [],
  );
  if (conflicting.length === 0) return downloads;

  const arrived = await uploadContents(run, conflicting);
  const isFree = async (copy: string) =>
    !takenNames.has(looseName(copy)) && !(await bridge.exists(projectId, copy));
  const newInCloud = downloads.filter(({ expectedLocalSha256 }) => !expectedLocalSha256);
  const copies = new Map<string, SnapshotChangeInput>();
  for (const { file } of arrived) {
    // Send an existing copy again under the same name, to make sure that the cloud still has it.
    const existing = newInCloud.find((download) => isCopyOf(download.file, file));
    const path =
      existing?.file.path ?? (await findFreeCopy(file.path, options.conflictLabel, isFree));
    if (path === undefined) continue;
    takenNames.add(looseName(path));
    const put = { sha256: file.sha256, size_bytes: file.sizeBytes };
    copies.set(file.path, { path, base_version_id: '', put });
  }

  // Use `commit`, because `commitChanges` would record the copies in the baseline. As long as the folder doesn't have
  // them, they would then count as deleted by the user.
  const written = new Map<string, CloudFile>();
  for (const part of splitIntoChunks([...copies.values()], changesPerCommit))
    for (const file of (await commit(run, part)).written) written.set(file.path, file);
  summary.uploaded += written.size;

  const replaceable = new Set<string>();
  for (const { file } of arrived) {
    const copy = written.get(copies.get(file.path)?.path ?? '');
    if (copy) {
      baseline.recordReplaceable(file.path, copy);
      replaceable.add(file.path);
    } else run.fail(file.path);
  }
  return [
    ...downloads.filter(({ file, keepAsCopy }) =>
      keepAsCopy ? replaceable.has(file.path) : !written.has(file.path),
    ),
    ...[...written.values()].map((file) => ({ file, expectedLocalSha256: '' })),
  ];
}

/**
 * Downloads a file as a conflict copy under a free name. Returns the copy as an upload, because the other members need
 * it, too.
 */
export async function downloadCopy(run: SyncRun, file: CloudFile): Promise<Upload | undefined> {
  const { conflictLabel } = run.options;
  const { path, sha256, size_bytes: sizeBytes } = file;
  const result = await run.attempt(path, async () => {
    const pull = await prepareDownload(run, file, { conflictLabel });
    return pull();
  });
  if (result?.ok) return { file: { path: result.path, sha256, sizeBytes }, base: '' };
  if (result) run.fail(path);
  return undefined;
}
