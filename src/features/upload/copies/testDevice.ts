import { vi } from 'vitest';
import { storedFiles } from './fileDatabase.ts';
import { recordings } from './copyStore.ts';

/** All that this device holds of recordings. */
export const heldHere = async () => [
  ...(await recordings.getAll()),
  ...(await storedFiles.getAll()),
];

/** What earlier tests have left. */
export async function clearDevice(): Promise<void> {
  for (const { localId } of await recordings.getAll()) await recordings.delete(localId);
  for (const { recoveryId } of await storedFiles.getAll()) await storedFiles.delete(recoveryId);
}

/** Until its mocks are restored, the disk takes nothing more. */
export const fillDisk = () =>
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
