import type { CloudFile, Upload } from './syncPlan.ts';
import type { PullOrder } from './syncBridge.ts';
import type { SyncRun } from './syncRun.ts';

/** Downloads a file from the cloud into the folder. */
export async function fetchFile(
  { access, takenNames }: SyncRun,
  { path, version_id, sha256 }: CloudFile,
  order: Partial<PullOrder>,
  begin?: () => Promise<void>,
) {
  const { api, bridge, projectId, summary } = access;
  const { download_url: url } = await api.getSnapshotFileDownload(projectId, version_id);
  await begin?.();
  const whole = { path, url, sha256, expectedLocalSha256: '', taken: takenNames, ...order };
  const outcome = await bridge.pull(projectId, whole);
  summary.downloaded += outcome.ok ? 1 : 0;
  return outcome;
}

/**
 * Downloads a file as a conflict copy under a free name. Returns the copy as an upload, because the other members need
 * it, too.
 */
export async function fetchCopy(
  run: SyncRun,
  file: CloudFile,
  blockedAt?: string,
): Promise<Upload | undefined> {
  const { access } = run;
  const { conflictLabel } = access.options;
  const { path, sha256, size_bytes: sizeBytes } = file;
  const outcome = await access.attempt(path, () =>
    fetchFile(run, file, { conflictLabel, blockedAt }),
  );
  if (outcome?.ok) return { file: { path: outcome.path, sha256, sizeBytes }, base: '' };
  if (outcome) access.fail(path);
  return undefined;
}
