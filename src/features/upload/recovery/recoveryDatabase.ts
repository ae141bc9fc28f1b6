import type { DBSchema, IDBPTransaction } from 'idb';
import { storeBlob, withBlob } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { recoveryFromFirstLayout } from './firstLayout.ts';
import type { StoredRecordingRecovery } from './records.ts';

interface Recoveries extends DBSchema {
  'recording-jobs': { key: string; value: StoredRecordingRecovery };
  /** Of the first layout. */
  'managed-recordings': { key: number; value: unknown };
}

type Upgrade = IDBPTransaction<
  Recoveries,
  ('recording-jobs' | 'managed-recordings')[],
  'versionchange'
>;

/** Should it fail, the browser keeps the old version, and the next start tries again. */
async function leaveFirstLayout(upgrade: Upgrade): Promise<void> {
  for (const old of await upgrade.objectStore('managed-recordings').getAll()) {
    const recovery = recoveryFromFirstLayout(old);
    if (recovery) await upgrade.objectStore('recording-jobs').put(recovery);
  }
  upgrade.db.deleteObjectStore('managed-recordings');
}

const database = createDatabase<Recoveries>({
  name: 'vorlane-recording-recovery',
  version: 3,
  upgrade(opened, from, transaction) {
    const stores = opened.objectStoreNames;
    if (!stores.contains('recording-jobs'))
      opened.createObjectStore('recording-jobs', { keyPath: 'recoveryId' });
    if (!stores.contains('managed-recordings')) return;
    // The second version had taken them over already.
    if (from >= 2) opened.deleteObjectStore('managed-recordings');
    else leaveFirstLayout(transaction).catch(() => {});
  },
});

export const storedRecoveries = {
  get: (recoveryId: string): Promise<unknown> =>
    database.read(['recording-jobs'], async (stores) => {
      const stored = await stores.objectStore('recording-jobs').get(recoveryId);
      return stored && withBlob(stored);
    }),
  getAll: (): Promise<unknown[]> =>
    database.read(['recording-jobs'], async (stores) =>
      (await stores.objectStore('recording-jobs').getAll()).map(withBlob),
    ),
  /**
   * Asks for the record when its turn has come, so that the newest state is what stays. One that was stored before and is
   * gone is not written again: another window has sent it.
   */
  put: (record: () => StoredRecordingRecovery | undefined, wasStored = false): Promise<boolean> =>
    storeBlob(record()?.blob, (blob) =>
      database.write(['recording-jobs'], async (stores) => {
        const current = record();
        const jobs = stores.objectStore('recording-jobs');
        const isGone = wasStored && current && !(await jobs.getKey(current.recoveryId));
        if (!current || isGone) return false;
        await jobs.put({ ...current, blob: blob! });
        return true;
      }),
    ),
  delete: (recoveryId: string): Promise<void> =>
    database.write(['recording-jobs'], (stores) =>
      stores.objectStore('recording-jobs').delete(recoveryId),
    ),
};
