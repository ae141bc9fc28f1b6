import { isDocumentLock, movedFileOf } from '#models/projects/projectPaths.ts';
import type { BaselineEntry } from './syncBridge.ts';
import type { SyncRun } from './syncRun.ts';

/**
 * Deletes files that belong to another computer: lock files of open documents, and placeholders of files that a Mac has
 * moved to iCloud. Earlier versions uploaded them for all members. Files that were changed on this computer stay.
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
