/*
 * Checks that `recordings` loses nothing while the disk refuses writes, and catches up with the
 * next change that succeeds. Each test compares the store's answer, which includes this page's
 * memory, with the bare record on the disk.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import type { Copy } from './copy.ts';
import { recordings } from './copyStore.ts';
import { beginPeriod } from './period.ts';
import { read } from './piecesDatabase.ts';
import { copyOfFile } from './storedFile.ts';
import { clearDevice, fillDisk } from './testDevice.ts';

const localId = 'talk';
const me = 1;
const copy: Copy = {
  ...copyOfFile({ localId, ownerId: me, file: new File([], 'a.webm'), durationSec: 1, target: {} }),
  localBackupRecoveryId: localId,
  localBackupDurable: true,
};
/**
 * Goes past `recordings`, so changes that wait in memory don't show up here.
 */
const onDisk = () => read(['manifests'], (stores) => stores.objectStore('manifests').get(localId));

beforeEach(async () => {
  beginPeriod(me);
  await clearDevice();
});
afterEach(() => vi.restoreAllMocks());

test('applies changes that the disk refuses, even after a sign-out, and writes them later', async () => {
  await recordings.add(copy);
  const disk = fillDisk();
  await recordings.change(localId, () => ({ attachedMomentId: 7 }));
  resetSession();
  beginPeriod(me);
  expect(await recordings.getAll()).toMatchObject([{ attachedMomentId: 7 }]);
  expect(await onDisk()).not.toHaveProperty('attachedMomentId');
  disk.mockRestore();
  // This change names only `durationMs`. The 7 gets to the disk because the store merges refused
  // changes into the stored record before it writes.
  await recordings.change(localId, () => ({ durationMs: 5 }));
  expect(await onDisk()).toMatchObject({ attachedMomentId: 7, durationMs: 5 });
});

test('keeps a record that the disk refuses, and writes the whole record later', async () => {
  const disk = fillDisk();
  await recordings.keep(copy);
  await recordings.change(localId, () => ({ attachedMomentId: 7 }));
  expect([await recordings.get(localId), await onDisk()]).toMatchObject([
    { attachedMomentId: 7 },
    undefined,
  ]);
  disk.mockRestore();
  // The disk has no record to change yet, so the store adds the whole one from memory, with both
  // the 7 and the 5.
  await recordings.change(localId, () => ({ durationMs: 5 }));
  expect(await onDisk()).toMatchObject({ ...copy, attachedMomentId: 7, durationMs: 5 });
});

test('forgets a file that was only in the memory of a closed page', async () => {
  // No file is in this page's memory, so the store drops the file's fields when it reads the
  // record.
  await recordings.add({ ...copy, localBackupDurable: false });
  expect(await recordings.get(localId)).toMatchObject({
    localId,
    localBackupRecoveryId: undefined,
  });
});
