import { isLocalFile, movedFileOf } from '#models/projects/projectPaths.ts';
import { localToolFailureKey } from '../failures.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { FolderScan } from './syncBridge.ts';
import { SnapshotSyncError } from './syncReport.ts';

/** The scan of a folder, without files that belong to one computer and files that the project's rules cover. */
export interface SharedScan extends FolderScan {
  /** Paths of files that a Mac has moved to iCloud. */
  movedToICloud: string[];
}

export async function scanFolder({
  bridge,
  projectId,
  options,
  isIgnored,
}: SyncAccess): Promise<SharedScan> {
  const scan = await bridge.scan(projectId);
  if (!scan.ok) throw new SnapshotSyncError(localToolFailureKey(scan.failure));
  // Some shells compare rules letter by letter, so they also return the files in "Secrets" if the rule is "secrets/".
  const found = scan.files.filter(({ path }) => !isIgnored(path));
  const files = found.filter(({ path }) => !isLocalFile(path));
  const tooLarge = scan.tooLarge.filter((path) => !isLocalFile(path) && !isIgnored(path));
  // Only a Mac uses such names for placeholders of files in iCloud. On other systems, they are ordinary files.
  const isMac = options.platform === 'macos';
  const movedToICloud = isMac ? found.flatMap(({ path }) => movedFileOf(path) ?? []) : [];
  return { ...scan, files, tooLarge, movedToICloud };
}
