import { vi } from 'vitest';
import { recordings } from './copyStore.ts';
import { storedFiles } from './fileDatabase.ts';

/** Returns all records and files of recordings on this device. */
export const heldHere = async () => [
  ...(await recordings.getAll()),
  ...(await storedFiles.getAll()),
];

/** Deletes the recordings that earlier tests have left. */
export async function clearDevice(): Promise<void> {
  for (const { localId } of await recordings.getAll()) await recordings.delete(localId);
  for (const { recoveryId } of await storedFiles.getAll()) await storedFiles.delete(recoveryId);
}

/** Makes the disk refuse every write until the mocks are restored. */
export const fillDisk = () =>
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
