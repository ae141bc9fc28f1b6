/*
 * Keeps whole audio files in IndexedDB, one row per file under its `recoveryId`. Writes pass
 * through `withStorable`, and reads come back through `withBlob` and `parseStoredFile`, so a row
 * that doesn't parse never reaches the caller as a file. Opening an older database first creates
 * the new store, then empties and removes the old one.
 */
import type { DBSchema, IDBPTransaction } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { fileFromFirstLayout } from './firstLayout.ts';
import { parseStoredFile, type StoredFile } from './storedFile.ts';

/**
 * A row may lack its `blob`, so turn it into a `StoredFile` with `asStored` before using it.
 */
type Item = Omit<StoredFile, 'blob'> & { blob?: Blob };

interface Files extends DBSchema {
  'recording-jobs': { key: string; value: Item };
  /** Only the upgrade from version 1 still reads this store. */
  'managed-recordings': { key: number; value: unknown };
}

type Upgrade = IDBPTransaction<Files, ('recording-jobs' | 'managed-recordings')[], 'versionchange'>;

/** Copies the files of version 1 into the new store. If this fails, the next start tries again. */
async function leaveFirstLayout(upgrade: Upgrade): Promise<void> {
  // Await nothing but requests of this transaction here: IndexedDB commits a transaction as soon
  // as it has no request left, and later puts would fail.
  for (const old of await upgrade.objectStore('managed-recordings').getAll()) {
    const file = fileFromFirstLayout(old);
    // Rows that `fileFromFirstLayout` refuses are not copied, and they disappear with the old
    // store.
    if (file) await upgrade.objectStore('recording-jobs').put(file);
  }
  upgrade.db.deleteObjectStore('managed-recordings');
}

const database = createDatabase<Files>({
  name: 'vorlane-recording-recovery',
  version: 3,
  upgrade(opened, from, transaction) {
    const stores = opened.objectStoreNames;
    if (!stores.contains('recording-jobs'))
      opened.createObjectStore('recording-jobs', { keyPath: 'recoveryId' });
    // A new database (`from` is 0) ends here with the new store alone.
    if (!stores.contains('managed-recordings')) return;
    // Version 2 has already copied the files.
    if (from >= 2) opened.deleteObjectStore('managed-recordings');
    else leaveFirstLayout(transaction).catch(() => {});
  },
});

const asStored = (file: Item): StoredFile | undefined => parseStoredFile(withBlob(file));

/** Database of the recordings' whole files. */
export const storedFiles = {
  get: (recoveryId: string): Promise<StoredFile | undefined> =>
    database.read(['recording-jobs'], async (stores) => {
      const file = await stores.objectStore('recording-jobs').get(recoveryId);
      return file && asStored(file);
    }),
  getAll: (): Promise<StoredFile[]> =>
    database.read(['recording-jobs'], async (stores) => {
      const stored = await stores.objectStore('recording-jobs').getAll();
      // A row without a blob, or one that doesn't parse, becomes an empty array and drops out, so
      // the other files are still returned.
      return stored.flatMap((file) => (file.blob && asStored(file)) ?? []);
    }),
  // `withStorable` finishes before the put starts, because a transaction wouldn't stay open while
  // waiting for it.
  put: async (file: StoredFile): Promise<void> =>
    database.put('recording-jobs', await withStorable(file)),
  delete: (recoveryId: string): Promise<void> =>
    database.write(['recording-jobs'], (stores) =>
      stores.objectStore('recording-jobs').delete(recoveryId),
    ),
};
