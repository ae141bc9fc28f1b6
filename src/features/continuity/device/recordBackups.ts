import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import { keptRecordingPrefix } from './storedRecording.ts';

interface Backups extends DBSchema {
  records: { key: string; value: { key: string; record: string } };
}

/** A browser that is killed loses what it wrote to local storage in the last minute, but not what a database has. */
const database = createDatabase<Backups>({
  name: 'vorlane-recording-records',
  version: 1,
  upgrade: (opened) => void opened.createObjectStore('records', { keyPath: 'key' }),
});

/** Without a backup the recording goes on all the same. */
export const backUpRecord = (key: string, record: string): void =>
  void database.put('records', { key, record }).catch(() => {});

export const deleteBackup = (key: string): Promise<void> =>
  database.write(['records'], (stores) => stores.objectStore('records').delete(key));

/** Brings back the recordings of a user that local storage has lost. */
export async function restoreLostRecords(userId: number): Promise<void> {
  const prefix = keptRecordingPrefix(userId);
  const ofUser = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
  const backups = await database.read(['records'], (stores) =>
    stores.objectStore('records').getAll(ofUser),
  );
  for (const { key, record } of backups)
    if (localStorage.getItem(key) === null) localStorage.setItem(key, record);
}
