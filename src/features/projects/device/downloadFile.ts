import type { PullOrder } from './syncBridge.ts';
import type { CloudFile } from './syncPlan.ts';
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
