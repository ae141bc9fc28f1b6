import { openChannel } from '#base/openChannel.ts';
import {
  busyRecordings,
  heldFiles,
  dropRecording,
  knownRecordings,
  rememberRecording,
  tellSafe,
} from './copyCache.ts';
import { storedFiles } from './fileDatabase.ts';
import { fileIdOf } from './fileIds.ts';
import { keepIndexed, onRecordingsElsewhere } from './momentIndex.ts';
import type { SegmentedRecordingPart } from './pieces.ts';
import { type Change, read, storedPieces, write } from './piecesDatabase.ts';
import type { Copy } from './copy.ts';

const windows = openChannel('vorlane-recording-added');

/** Calls back whenever another window has begun to keep a recording, which may lose its page. */
export const onAddedElsewhere = (listener: () => void): void =>
  windows?.addEventListener('message', listener);

/** What the disk has refused to note of recordings, by id. It counts for this page, until there is room. */
const unwritten = new Map<string, Partial<Copy>>();

/** Records that the disk has refused altogether. */
const refused = new Set<string>();

const isOnlyHere = (localId: string): boolean => heldFiles.has(localId) || refused.has(localId);

const noFile = {
  localBackupRecoveryId: undefined,
  localBackupDurable: false,
  localBackupSizeBytes: undefined,
};

/** The recording as it lies on the disk, with what this page knows better. */
function complete(localId: string, stored: Copy | undefined): Copy | undefined {
  // Another window may have sent what was written. Of the file in this page's memory it knows nothing.
  const known = stored ?? (isOnlyHere(localId) ? knownRecordings.get(localId) : undefined);
  if (!known) return undefined;
  const recording = { ...known, ...unwritten.get(localId) };
  const isLost = !recording.localBackupDurable && !heldFiles.has(localId);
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
  // There may be room for it by now.
  if (refused.has(localId)) return recordings.keep({ ...copy, ...changes });
  unwritten.set(localId, { ...unwritten.get(localId), ...changes });
  return rememberRecording({ ...copy, ...changes });
}

/** What this device knows of recordings that are in no moment yet. */
export const recordings = {
  /** Fails where the disk does not take it. */
  async add(copy: Copy): Promise<void> {
    await write(['manifests'], async (stores) => {
      await stores.objectStore('manifests').put(copy);
    });
    refused.delete(copy.localId);
    rememberRecording(copy);
    windows?.postMessage(copy.localId);
  },
  /** The same, but what the disk does not take counts for this page. */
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
  /** Of every user. */
  async getAll(): Promise<Copy[]> {
    const stored = await read(['manifests'], (stores) => stores.objectStore('manifests').getAll());
    const byId = new Map(stored.map((copy) => [copy.localId, copy]));
    const ids = new Set([...byId.keys(), ...knownRecordings.keys()]);
    return [...ids]
      .map((localId) => refreshCached(localId, byId.get(localId)))
      .filter((each) => each !== undefined);
  },
  /**
   * Changes the recording as it is by then. Nothing is written, or given, where the change says nothing. What the disk does
   * not take counts for this page.
   */
  async change(localId: string, change: Change<Copy>): Promise<Copy | undefined> {
    try {
      const written = await writeChange(localId, change);
      if (written || !isOnlyHere(localId)) return written;
    } catch {
      // It is full, or answers nothing.
    }
    return keepInMemory(localId, change);
  },
  /** Takes the recording from this device. Fails where that does not let go of it yet. */
  async delete(localId: string): Promise<void> {
    const known = knownRecordings.get(localId);
    const fileId = known ? known.localBackupRecoveryId : fileIdOf(localId);
    // Without its record, a file that is left here would be sent once more.
    if (fileId) await storedFiles.delete(fileId);
    await storedPieces.replace(localId);
    heldFiles.delete(localId);
    refused.delete(localId);
    unwritten.delete(localId);
    keepIndexed((indexed) => indexed !== localId);
    dropRecording(localId);
    tellSafe(localId);
  },
  /** Puts another plan in the place of all its pieces. */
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
