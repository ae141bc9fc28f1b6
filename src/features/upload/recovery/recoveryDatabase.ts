import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import type { StoredRecordingRecovery } from './records.ts';

interface Recoveries extends DBSchema {
  'recording-jobs': { key: string; value: StoredRecordingRecovery };
}

const database = createDatabase<Recoveries>({
  name: 'vorlane-recording-recovery',
  version: 3,
  upgrade(opened) {
    if (!opened.objectStoreNames.contains('recording-jobs'))
      opened.createObjectStore('recording-jobs', { keyPath: 'recoveryId' });
  },
});

export const storedRecoveries = {
  get: (recoveryId: string): Promise<unknown> =>
    database.read(['recording-jobs'], (stores) =>
      stores.objectStore('recording-jobs').get(recoveryId),
    ),
  getAll: (): Promise<unknown[]> =>
    database.read(['recording-jobs'], (stores) => stores.objectStore('recording-jobs').getAll()),
  /** Asks for the record when its turn has come, so that the newest state is what stays. */
  put: (record: () => StoredRecordingRecovery | undefined): Promise<boolean> =>
    database.write(['recording-jobs'], async (stores) => {
      const current = record();
      if (current) await stores.objectStore('recording-jobs').put(current);
      return current !== undefined;
    }),
  delete: (recoveryId: string): Promise<void> =>
    database.write(['recording-jobs'], (stores) =>
      stores.objectStore('recording-jobs').delete(recoveryId),
    ),
};
