/*
 * Takes the baseline entries one after another, asks the cloud which device uploaded each lock or
 * placeholder, and counts the deletions that succeed.
 */
import { isDocumentLock, movedFileOf } from '#models/projects/projectPaths.ts';
import type { BaselineEntry } from './syncBridge.ts';
import type { SyncAccess } from './syncAccess.ts';

/**
 * Deletes lock files and iCloud placeholders of other computers, which earlier versions have uploaded for all members.
 */
export async function removeStrayFiles(
  access: SyncAccess,
  baseline: Record<string, BaselineEntry>,
): Promise<void> {
  const { bridge, options, projectId, summary } = access;
  for (const [path, { versionId, sha256 }] of Object.entries(baseline)) {
    if (!isDocumentLock(path) && !movedFileOf(path)) continue;
    await access.attempt(path, async () => {
      const { file } = await access.api.getSnapshotFileDownload(projectId, versionId);
      // A file that this computer uploaded stays, and so does one for which the cloud returns no
      // file record.
      if (!file || file.device_name === options.deviceName) return;
      const { ok } = await bridge.trash(projectId, path, sha256);
      if (ok) summary.deletedLocal += 1;
    });
  }
}
