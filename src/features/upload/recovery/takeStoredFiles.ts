import { momentsApi } from '#models/moments/api.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepIndexed } from '../copies/momentIndex.ts';
import { periodGuard } from '../copies/period.ts';
import type { Copy } from '../copies/copy.ts';
import { ownerOfFile, type StoredFile, withStoredFile } from '../copies/storedFile.ts';

/** A file without an owner belongs to whoever can open its moment. */
async function isFor(ownerId: number, file: StoredFile): Promise<boolean> {
  if (file.ownerId !== 0 || file.momentId === undefined) return file.ownerId === ownerId;
  return momentsApi.getMoment(file.momentId).then(
    () => true,
    () => false,
  );
}

/** What this version has kept says all by itself. */
const isNews = (known: Copy | undefined, { blob }: StoredFile): boolean =>
  !known || blob.size > (known.localBackupSizeBytes ?? -1);

/** Gives the files that earlier versions have kept a record, or completes that. */
export async function takeStoredFiles(ownerId: number): Promise<void> {
  const isCurrent = periodGuard();
  // Of a recording that had grown, the longest file tells how far it is: a shorter one may have arrived before.
  const files = (await storedFiles.getAll()).toSorted(
    (one, other) => other.blob.size - one.blob.size,
  );
  for (const file of files) {
    const localId = ownerOfFile(file);
    const known = await recordings.get(localId);
    if (!isNews(known, file) || !(await isFor(ownerId, file))) continue;
    if (!isCurrent()) return;
    const owned = { ...file, ownerId };
    if (known) await recordings.change(localId, (latest) => withStoredFile(latest, owned));
    else {
      await recordings.keep(withStoredFile(undefined, owned));
      // It may have left the device meanwhile, first the file and then the record.
      if (!(await storedFiles.get(file.recoveryId))) await recordings.delete(localId);
    }
  }
  const ids = new Set(files.map(ownerOfFile));
  keepIndexed((localId) => ids.has(localId));
}
