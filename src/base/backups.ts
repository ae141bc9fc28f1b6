import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';
import { recordIn, storedText } from './stored.ts';

interface Backups extends DBSchema {
  records: { key: string; value: { key: string; record: string } };
}

/**
 * When a browser is killed, local storage can lose the writes of the last minute. IndexedDB doesn't, so records are
 * backed up there.
 */
const database = createDatabase<Backups>({
  name: 'vorlane-recording-records',
  version: 1,
  upgrade: (opened) => void opened.createObjectStore('records', { keyPath: 'key' }),
});

/** Stores a backup of a record. A failed backup is ignored, as local storage still has the record. */
export const backUpRecord = (key: string, record: string): void =>
  void database.put('records', { key, record }).catch(() => {});

export const deleteBackup = (key: string): Promise<void> =>
  database.write(['records'], (stores) => stores.objectStore('records').delete(key));

/**
 * Replaces a removed record until its backup is deleted. Without it, `restoreLostRecords` would restore the record. It
 * reads like a missing record.
 */
const removedMark = '';

/**
 * Restores the records with this prefix that local storage has lost. `isNewer` tells whether a backup is newer than the
 * record in local storage, which it then replaces.
 */
export async function restoreLostRecords(
  prefix: string,
  isNewer?: (backup: string, stored: string) => boolean,
): Promise<void> {
  const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
  await database.read(['records'], async (stores) => {
    // This transaction keeps other windows from deleting backups. Otherwise, a deleted record could come back.
    for (const { key, record } of await stores.objectStore('records').getAll(range)) {
      const stored = localStorage.getItem(key);
      const mustRestore = stored === null || (stored !== removedMark && isNewer?.(record, stored));
      if (mustRestore) localStorage.setItem(key, record);
    }
  });
}

/** A record in local storage with a backup of each change in IndexedDB. */
export function backedUpRecord<Value>(key: string, parse: (stored: unknown) => Value) {
  const text = storedText(key);
  const record = recordIn(text, parse);
  return {
    read: record.read,
    write(value: Value): void {
      record.write(value);
      backUpRecord(key, JSON.stringify(value));
    },
    remove(): void {
      text.write(removedMark);
      const removeMark = () => {
        // The record may have been written again.
        if (text.read() === removedMark) text.remove();
      };
      deleteBackup(key).then(removeMark, () => {});
    },
  };
}
