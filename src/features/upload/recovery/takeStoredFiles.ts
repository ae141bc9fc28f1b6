import { momentsApi } from '#models/moments/api.ts';
import type { Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { filterIndex } from '../copies/momentIndex.ts';
import { periodGuard } from '../copies/period.ts';
import { ownerOfFile, type StoredFile, withStoredFile } from '../copies/storedFile.ts';

/** Whether the file belongs to this user. A file without an owner belongs to any user who can open its moment. */
async function isFor(ownerId: number, file: StoredFile): Promise<boolean> {
  if (file.ownerId !== 0 || file.momentId === undefined) return file.ownerId === ownerId;
  return momentsApi.getMoment(file.momentId).then(
    () => true,
    () => false,
  );
}

/** Whether the record of a stored file is missing or outdated, because a full disk has refused it. */
const isUnrecorded = (copy: Copy | undefined, { blob }: StoredFile): boolean =>
  !copy || blob.size > (copy.localBackupSizeBytes ?? -1);

/** Creates or completes the records of stored files, if they are missing or outdated. */
export async function takeStoredFiles(ownerId: number): Promise<void> {
  const isCurrent = periodGuard();
  const files = await storedFiles.getAll();
  for (const file of files) {
    const localId = ownerOfFile(file);
    const copy = await recordings.get(localId);
    if (!isUnrecorded(copy, file) || !(await isFor(ownerId, file))) continue;
    if (!isCurrent()) return;
    const owned = { ...file, ownerId };
    if (copy) await recordings.change(localId, (latest) => withStoredFile(latest, owned));
    else {
      await recordings.keep(withStoredFile(undefined, owned));
      // Another window may have deleted the recording in the meantime, first its file and then its record.
      if (!(await storedFiles.get(file.recoveryId))) await recordings.delete(localId);
    }
  }
  const ids = new Set(files.map(ownerOfFile));
  filterIndex((localId) => ids.has(localId));
}
