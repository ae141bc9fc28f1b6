import { openChannel } from '#base/openChannel.ts';
import type { Copy } from './copy.ts';
import {
  copiesInMemory,
  inMemory,
  keepInMemory,
  notifyRecordingSafe,
  removeFromMemory,
} from './copyCache.ts';
import { storedFiles } from './fileDatabase.ts';
import { fileIdOf } from './fileIds.ts';
import { filterIndex, onRecordingsElsewhere } from './momentIndex.ts';
import type { SegmentedRecordingPart } from './pieces.ts';
import { type Change, read, storedPieces, write } from './piecesDatabase.ts';

const otherWindows = openChannel('vorlane-recording-added');

/**
 * Calls the listener when another window has started a recording. This window uploads the recording if the other window
 * is closed.
 */
export const onAddedElsewhere = (listener: () => void): void =>
  otherWindows?.addEventListener('message', listener);

/** Whether the sound or the record exists only in this page's memory. */
function isOnlyInThisPage(localId: string): boolean {
  const { unwrittenFile, isUnwritten = false } = inMemory(localId);
  return unwrittenFile !== undefined || isUnwritten;
}

const noFile = {
  localBackupRecoveryId: undefined,
  localBackupDurable: false,
  localBackupSizeBytes: undefined,
};

/**
 * Returns the latest state of a record: what was read from the disk, and what the disk has refused. Undefined if the
 * recording is no longer on this device.
 */
function latestCopy(localId: string, stored?: Copy): Copy | undefined {
  const { copy, unwrittenChanges, unwrittenFile } = inMemory(localId);
  // If the record is missing, another window has uploaded the recording, unless it is only in this page's memory.
  const base = stored ?? (isOnlyInThisPage(localId) ? copy : undefined);
  if (!base) return undefined;
  const latest = { ...base, ...unwrittenChanges };
  // A file that was only in the memory of another page was lost with that page.
  return latest.localBackupDurable || unwrittenFile ? latest : { ...latest, ...noFile };
}

/** Updates this page's memory with what was read from the disk. Returns the latest state of the record. */
function updateMemory(localId: string, stored?: Copy): Copy | undefined {
  const copy = latestCopy(localId, stored);
  keepInMemory(localId, copy ? { copy } : { copy: undefined, progress: undefined });
  return copy;
}

async function changeOnDisk(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
  const written = await write(['manifests'], async (stores) => {
    const records = stores.objectStore('manifests');
    const stored = await records.get(localId);
    const copy = stored && latestCopy(localId, stored);
    const changes = copy && change(copy);
    if (!changes) return undefined;
    const changed = { ...copy, ...changes, updatedAt: Date.now() };
    await records.put(changed);
    return changed;
  });
  if (written) keepInMemory(localId, { copy: written, unwrittenChanges: undefined });
  return written;
}

async function changeInMemory(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
  const copy = inMemory(localId).copy ?? (await recordings.get(localId));
  const changes = copy && change(copy);
  if (!changes) return undefined;
  const changed = { ...copy, ...changes };
  const { isUnwritten, unwrittenChanges } = inMemory(localId);
  // The disk may have room for the whole record now.
  if (isUnwritten) return recordings.keep(changed);
  keepInMemory(localId, { copy: changed, unwrittenChanges: { ...unwrittenChanges, ...changes } });
  return changed;
}

/** Records of recordings whose sound isn't in a moment yet. */
export const recordings = {
  /** Stores a new record. Throws if the disk refuses it. */
  async add(copy: Copy): Promise<void> {
    await write(['manifests'], async (stores) => {
      await stores.objectStore('manifests').put(copy);
    });
    keepInMemory(copy.localId, { copy, isUnwritten: undefined });
    otherWindows?.postMessage(copy.localId);
  },
  /** Stores a new record. If the disk refuses it, the record stays in this page's memory. */
  async keep(copy: Copy): Promise<Copy> {
    try {
      await recordings.add(copy);
    } catch {
      keepInMemory(copy.localId, { copy, isUnwritten: true });
    }
    return copy;
  },
  async get(localId: string): Promise<Copy | undefined> {
    let stored: Copy | undefined;
    try {
      stored = await read(['manifests'], (stores) => stores.objectStore('manifests').get(localId));
    } catch (failure) {
      const { copy } = inMemory(localId);
      if (!copy) throw failure;
      return copy;
    }
    return updateMemory(localId, stored);
  },
  /** Returns the records of all users. */
  async getAll(): Promise<Copy[]> {
    const stored = await read(['manifests'], (stores) => stores.objectStore('manifests').getAll());
    const byId = new Map(stored.map((copy) => [copy.localId, copy]));
    const idsInMemory = copiesInMemory().map(({ localId }) => localId);
    const ids = new Set([...byId.keys(), ...idsInMemory]);
    return [...ids].flatMap((localId) => updateMemory(localId, byId.get(localId)) ?? []);
  },
  /** Changes a record, unless `change` returns undefined. A change that the disk refuses still applies to this page. */
  async change(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
    try {
      const written = await changeOnDisk(localId, change);
      if (written || !isOnlyInThisPage(localId)) return written;
    } catch {
      // The disk is full, or the database doesn't respond.
    }
    return changeInMemory(localId, change);
  },
  /** Deletes a recording from this device. Throws if its sound can't be deleted yet. */
  async delete(localId: string): Promise<void> {
    const { copy } = inMemory(localId);
    const fileId = copy ? copy.localBackupRecoveryId : fileIdOf(localId);
    // Delete the file before the record. A file without a record would be uploaded again.
    if (fileId) await storedFiles.delete(fileId);
    await storedPieces.replace(localId);
    filterIndex((indexed) => indexed !== localId);
    removeFromMemory(localId);
    notifyRecordingSafe(localId);
  },
  /** Replaces the record and all of its pieces. */
  async replace(copy: Copy, parts: SegmentedRecordingPart[]): Promise<void> {
    await storedPieces.replace(copy.localId, copy, parts);
    keepInMemory(copy.localId, { copy, unwrittenChanges: undefined });
  },
};

onRecordingsElsewhere(() => {
  for (const { localId } of copiesInMemory())
    if (!inMemory(localId).isSendingFile) recordings.get(localId).catch(() => {});
});
