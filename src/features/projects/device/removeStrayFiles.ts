import { isDocumentLock, movedFileOf } from '#models/projects/projectPaths.ts';
import type { BaselineEntry } from './syncBridge.ts';
import type { SyncRun } from './syncRun.ts';

/**
 * Deletes lock files and iCloud placeholders of other computers, which earlier versions have uploaded for all members.
 */
export async function removeStrayFiles(
  run: SyncRun,
  notes: Record<string, BaselineEntry>,
): Promise<void> {
  const { bridge, options, projectId, summary } = run;
  for (const [path, { versionId, sha256 }] of Object.entries(notes)) {
    if (!isDocumentLock(path) && !movedFileOf(path)) continue;
    await run.attempt(path, async () => {
      const { file } = await run.api.getSnapshotFileDownload(projectId, versionId);
      if (!file || file.device_name === options.deviceName) return;
      const { ok } = await bridge.trash(projectId, path, sha256);
      if (ok) summary.deletedLocal += 1;
    });
  }
}
