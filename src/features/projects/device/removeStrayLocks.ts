import { isDocumentLock } from '#models/projects/projectPaths.ts';
import type { Notes } from './syncNotes.ts';
import type { SyncRun } from './syncRun.ts';

/**
 * Earlier versions brought the lock of an open document to everybody, where nobody ever lifts it. One that came from
 * another computer goes, unless the document was opened here since.
 */
export async function removeStrayLocks(run: SyncRun, notes: Notes): Promise<void> {
  const { bridge, options, projectId, summary } = run;
  for (const [path, { versionId, sha256 }] of notes) {
    if (!isDocumentLock(path)) continue;
    await run.attempt(path, async () => {
      const { file } = await run.api.getSnapshotFileDownload(projectId, versionId);
      if (!file || file.device_name === options.deviceName) return;
      const { ok } = await bridge.trash(projectId, path, sha256);
      if (ok) summary.deletedLocal += 1;
    });
  }
}
