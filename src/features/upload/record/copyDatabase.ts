import type { DBSchema, IDBPTransaction } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { copyFromFirstLayout } from './firstLayout.ts';
import type { StoredRecordingRecovery } from './copy.ts';

/** Without a blob it holds what has changed of a copy: to store that with it, a browser would write all of its sound again. */
type Item = Omit<StoredRecordingRecovery, 'blob'> & { blob?: Blob };

interface Copies extends DBSchema {
  'recording-jobs': { key: string; value: Item };
  /** Of the first layout. */
  'managed-recordings': { key: number; value: unknown };
}

type Upgrade = IDBPTransaction<
  Copies,
  ('recording-jobs' | 'managed-recordings')[],
  'versionchange'
>;

/** Should it fail, the browser keeps the old version, and the next start tries again. */
async function leaveFirstLayout(upgrade: Upgrade): Promise<void> {
  for (const old of await upgrade.objectStore('managed-recordings').getAll()) {
    const recovery = copyFromFirstLayout(old);
    if (recovery) await upgrade.objectStore('recording-jobs').put(recovery);
  }
  upgrade.db.deleteObjectStore('managed-recordings');
}

const database = createDatabase<Copies>({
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

const changesOf = (recoveryId: string): string => `${recoveryId}:changes`;

const withChanges = (copy: Item, changes?: Item): Item =>
  withBlob({ ...(changes ?? copy), recoveryId: copy.recoveryId, blob: copy.blob });

const hasSameSound = (one: Item, other: Item): boolean =>
  one.mimeType === other.mimeType && withBlob(one).blob?.size === other.blob?.size;

export const storedCopies = {
  has: (recoveryId: string): Promise<boolean> =>
    database.read(
      ['recording-jobs'],
      async (stores) => (await stores.objectStore('recording-jobs').count(recoveryId)) > 0,
    ),
  get: (recoveryId: string): Promise<unknown> =>
    database.read(['recording-jobs'], async (stores) => {
      const jobs = stores.objectStore('recording-jobs');
      const copy = await jobs.get(recoveryId);
      return copy && withChanges(copy, await jobs.get(changesOf(recoveryId)));
    }),
  getAll: (): Promise<unknown[]> =>
    database.read(['recording-jobs'], async (stores) => {
      const stored = await stores.objectStore('recording-jobs').getAll();
      const byId = new Map(stored.map((each) => [each.recoveryId, each]));
      return stored
        .filter(({ blob }) => blob)
        .map((copy) => withChanges(copy, byId.get(changesOf(copy.recoveryId))));
    }),
  /**
   * Asks for the record when its turn has come, so that the newest state is what stays. One that was stored before and is
   * gone is not written again: another window has sent it.
   */
  put: (record: () => StoredRecordingRecovery | undefined, wasStored = false): Promise<boolean> =>
    withStorable({ blob: record()?.blob }).then(({ blob }) =>
      database.write(['recording-jobs'], async (stores) => {
        const current = record();
        if (!current) return false;
        const { recoveryId } = current;
        const jobs = stores.objectStore('recording-jobs');
        const before = await jobs.get(recoveryId);
        if (wasStored && !before) return false;
        if (before && hasSameSound(before, current))
          await jobs.put({ ...current, recoveryId: changesOf(recoveryId), blob: undefined });
        else {
          await jobs.put({ ...current, blob });
          await jobs.delete(changesOf(recoveryId));
        }
        return true;
      }),
    ),
  delete: (recoveryId: string): Promise<void> =>
    database.write(['recording-jobs'], async (stores) => {
      const jobs = stores.objectStore('recording-jobs');
      await jobs.delete(recoveryId);
      await jobs.delete(changesOf(recoveryId));
    }),
};
