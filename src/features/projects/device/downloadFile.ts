import type { PullOrder } from './syncBridge.ts';
import type { CloudFile, Upload } from './syncPlan.ts';
import type { SyncRun } from './syncRun.ts';

/**
 * Loads the address of a file in the cloud, and returns a function that downloads the file into the folder. So a failed
 * request is noticed before the baseline entry of the local file is deleted.
 */
export async function prepareDownload(
  { api, bridge, projectId, sides, summary }: SyncRun,
  { path, version_id, sha256 }: CloudFile,
  order: Partial<PullOrder>,
) {
  const { download_url: url } = await api.getSnapshotFileDownload(projectId, version_id);
  const file = { path, url, sha256, expectedLocalSha256: '', taken: sides.takenNames };
  return async () => {
    const result = await bridge.pull(projectId, { ...file, ...order });
    if (result.ok) summary.downloaded += 1;
    return result;
  };
}

/**
 * Downloads a file as a conflict copy under a free name. Returns the copy as an upload, because the other members need
 * it, too.
 */
export async function downloadCopy(
  run: SyncRun,
  file: CloudFile,
  blockedAt?: string,
): Promise<Upload | undefined> {
  const { conflictLabel } = run.options;
  const { path, sha256, size_bytes: sizeBytes } = file;
  const result = await run.attempt(path, async () => {
    const pull = await prepareDownload(run, file, { conflictLabel, blockedAt });
    return pull();
  });
  if (result?.ok) return { file: { path: result.path, sha256, sizeBytes }, base: '' };
  if (result) run.fail(path);
  return undefined;
}
