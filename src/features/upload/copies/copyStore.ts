import { openChannel } from '#base/openChannel.ts';
import {
  busyRecordings,
  filesInMemory,
  dropRecording,
  knownRecordings,
  rememberRecording,
  notifyRecordingSafe,
} from './copyCache.ts';
import { storedFiles } from './fileDatabase.ts';
import { fileIdOf } from './fileIds.ts';
import { filterIndex, onRecordingsElsewhere } from './momentIndex.ts';
import type { SegmentedRecordingPart } from './pieces.ts';
import { type Change, read, storedPieces, write } from './piecesDatabase.ts';
import type { Copy } from './copy.ts';

const windows = openChannel('vorlane-recording-added');

/**
 * Calls the listener when another window has started a recording. This window uploads the recording if the other window
 * is closed.
 */
export const onAddedElsewhere = (listener: () => void): void =>
  windows?.addEventListener('message', listener);

/** Changes that couldn't be written to the disk, keyed by recording id. This page uses them until a write succeeds. */
const unwritten = new Map<string, Partial<Copy>>();

/** Ids of copies whose whole record couldn't be written. */
const refused = new Set<string>();

const isOnlyHere = (localId: string): boolean => filesInMemory.has(localId) || refused.has(localId);

const noFile = {
  localBackupRecoveryId: undefined,
  localBackupDurable: false,
  localBackupSizeBytes: undefined,
};

/** Returns the stored copy together with the changes that only this page knows. */
function complete(localId: string, stored: Copy | undefined): Copy | undefined {
  // If the record is missing, another window has uploaded the recording, unless the file is only in this page's memory.
  const known = stored ?? (isOnlyHere(localId) ? knownRecordings.get(localId) : undefined);
  if (!known) return undefined;
  const recording = { ...known, ...unwritten.get(localId) };
  const isLost = !recording.localBackupDurable && !filesInMemory.has(localId);
  return isLost ? { ...recording, ...noFile } : recording;
}

function refreshCached(localId: string, stored: Copy | undefined): Copy | undefined {
  const copy = complete(localId, stored);
  if (copy) return rememberRecording(copy);
  dropRecording(localId);
  return undefined;
}

async function writeChange(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
  const written = await write(['manifests'], async (stores) => {
    const records = stores.objectStore('manifests');
    const stored = await records.get(localId);
    const copy = stored && complete(localId, stored);
    const changes = copy && change(copy);
    if (!changes) return undefined;
    const changed = { ...copy, ...changes, updatedAt: Date.now() };
    await records.put(changed);
    return changed;
  });
  if (written) unwritten.delete(localId);
  return written && rememberRecording(written);
}

async function keepInMemory(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
  const copy = knownRecordings.get(localId) ?? (await recordings.get(localId));
  const changes = copy && change(copy);
  if (!changes) return undefined;
  // The disk has refused this record before. There may be room now, so write the whole record again.
  if (refused.has(localId)) return recordings.keep({ ...copy, ...changes });
  unwritten.set(localId, { ...unwritten.get(localId), ...changes });
  return rememberRecording({ ...copy, ...changes });
}

/** Records of recordings whose sound isn't in a moment yet. */
export const recordings = {
  /** Stores a new record. Throws if the disk refuses it. */
  async add(copy: Copy): Promise<void> {
    await write(['manifests'], async (stores) => {
      await stores.objectStore('manifests').put(copy);
    });
    refused.delete(copy.localId);
    rememberRecording(copy);
    windows?.postMessage(copy.localId);
  },
  /** Stores a new record. If the disk refuses it, the record stays in this page's memory. */
  async keep(copy: Copy): Promise<Copy> {
    try {
      await recordings.add(copy);
    } catch {
      refused.add(copy.localId);
    }
    return rememberRecording(copy);
  },
  async get(localId: string): Promise<Copy | undefined> {
    let stored: Copy | undefined;
    try {
      stored = await read(['manifests'], (stores) => stores.objectStore('manifests').get(localId));
    } catch (failure) {
      const known = knownRecordings.get(localId);
      if (!known) throw failure;
      return known;
    }
    return refreshCached(localId, stored);
  },
  /** Returns the records of all users. */
  async getAll(): Promise<Copy[]> {
    const stored = await read(['manifests'], (stores) => stores.objectStore('manifests').getAll());
    const byId = new Map(stored.map((copy) => [copy.localId, copy]));
    const ids = new Set([...byId.keys(), ...knownRecordings.keys()]);
    return [...ids]
      .map((localId) => refreshCached(localId, byId.get(localId)))
      .filter((each) => each !== undefined);
  },
  /** Changes a record, unless `change` returns undefined. A change that the disk refuses still applies to this page. */
  async change(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
    try {
      const written = await writeChange(localId, change);
      if (written || !isOnlyHere(localId)) return written;
    } catch {
      // The disk is full, or the database doesn't respond.
    }
    return keepInMemory(localId, change);
  },
  /** Deletes a recording from this device. Throws if its sound can't be deleted yet. */
  async delete(localId: string): Promise<void> {
    const known = knownRecordings.get(localId);
    const fileId = known ? known.localBackupRecoveryId : fileIdOf(localId);
    // Delete the file before the record. A file without a record would be uploaded again.
    if (fileId) await storedFiles.delete(fileId);
    await storedPieces.replace(localId);
    filesInMemory.delete(localId);
    refused.delete(localId);
    unwritten.delete(localId);
    filterIndex((indexed) => indexed !== localId);
    dropRecording(localId);
    notifyRecordingSafe(localId);
  },
  /** Replaces the record and all of its pieces. */
  async replace(copy: Copy, parts: SegmentedRecordingPart[]): Promise<void> {
    await storedPieces.replace(copy.localId, copy, parts);
    unwritten.delete(copy.localId);
    rememberRecording(copy);
  },
};

onRecordingsElsewhere(() => {
  for (const localId of knownRecordings.keys())
    if (!busyRecordings.has(localId)) recordings.get(localId).catch(() => {});
});
