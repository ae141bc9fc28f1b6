import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';
import { recordIn, storedText } from './stored.ts';

interface Backups extends DBSchema {
  records: { key: string; value: { key: string; record: string } };
}

/** A browser that is killed loses what it wrote to local storage in the last minute, but not what a database has. */
const database = createDatabase<Backups>({
  name: 'vorlane-recording-records',
  version: 1,
  upgrade: (opened) => void opened.createObjectStore('records', { keyPath: 'key' }),
});

/** Without a backup the record is there all the same. */
export const backUpRecord = (key: string, record: string): void =>
  void database.put('records', { key, record }).catch(() => {});

export const deleteBackup = (key: string): Promise<void> =>
  database.write(['records'], (stores) => stores.objectStore('records').delete(key));

/**
 * Brings back the records that local storage has lost, by how their keys begin. `isNewer`: whether a backup tells more than
 * what local storage still has.
 */
export async function restoreLostRecords(
  prefix: string,
  isNewer = (_backup: string, _stored: string): boolean => false,
): Promise<void> {
  const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
  await database.read(['records'], async (stores) => {
    // Meanwhile no backup is deleted, and of a record that goes the backup goes first.
    for (const { key, record } of await stores.objectStore('records').getAll(range)) {
      const stored = localStorage.getItem(key);
      if (stored === null || isNewer(record, stored)) localStorage.setItem(key, record);
    }
  });
}

/** A record kept on the device, of which each change is backed up. */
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
      // An empty one is not lost: nobody brings it back as long as there is a backup.
      text.write('');
      const removeEmpty = () => {
        if (text.read() === '') text.remove();
      };
      deleteBackup(key).then(removeEmpty, () => {});
    },
  };
}
