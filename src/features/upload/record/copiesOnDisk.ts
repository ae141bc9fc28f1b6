import { createListeners } from '#base/listeners.ts';
import { momentsApi } from '#models/moments/api.ts';
import {
  parseRecordingRecovery,
  type RecordingUploadRecoveryRecord,
  serializeRecordingRecovery,
} from './copy.ts';
import { storedCopies } from './copyDatabase.ts';
import { forgetCopy, indexCopy, onCopiesElsewhere, readCopyIndex } from './copyIndex.ts';
import { periodGuard } from './period.ts';
import {
  busyCopies,
  copiesAtHand,
  copyOf,
  currentOwnerId,
  isVisible,
  publishNotices,
  recordingIdOf,
} from './copiesAtHand.ts';

const savedCopies = createListeners<[recoveryId: string]>();

/** Calls the listener whenever a copy has reached the disk, or left this device. Returns its removal. */
export const subscribeRecordingUploadRecoverySaved = savedCopies.add;

/** Copies that were removed while a write of theirs was on its way. */
const removed = new WeakSet<RecordingUploadRecoveryRecord>();

/** Reads the file back, so that the disk holds the bytes and no longer the memory. */
async function releaseMemory(record: RecordingUploadRecoveryRecord, file: File): Promise<void> {
  const stored = parseRecordingRecovery(await storedCopies.get(record.recoveryId));
  const isSame =
    stored?.ownerId === record.ownerId &&
    stored.file.size === file.size &&
    stored.file.lastModified === file.lastModified;
  if (isSame && record.file === file) record.file = stored.file;
}

/** Writes the copy to the disk. Whether it lies there is what `durable` says from then on. */
export async function persist(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const { file } = record;
  try {
    const isStored = await storedCopies.put(
      () => (removed.has(record) ? undefined : serializeRecordingRecovery(record)),
      record.durable,
    );
    if (!isStored) {
      if (copiesAtHand.get(record.recoveryId) === record) copiesAtHand.delete(record.recoveryId);
      return false;
    }
  } catch {
    record.durable = false;
    return false;
  }
  record.durable = true;
  await releaseMemory(record, file).catch(() => {});
  if (removed.has(record)) return false;
  indexCopy(record);
  savedCopies.tell(record.recoveryId);
  return true;
}

/** Changes the copy, on the disk too, and shows it. */
export async function change(
  record: RecordingUploadRecoveryRecord,
  changes: Partial<RecordingUploadRecoveryRecord>,
): Promise<boolean> {
  const isSo = Object.entries(changes).every(
    ([name, value]) => record[name as keyof RecordingUploadRecoveryRecord] === value,
  );
  if (isSo && record.durable) return true;
  Object.assign(record, changes);
  publishNotices();
  const isStored = await persist(record);
  publishNotices();
  return isStored;
}

/** A copy without an owner belongs to whoever has its moment. */
async function claim(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const isCurrent = periodGuard();
  const ownerId = currentOwnerId();
  if (ownerId === undefined || record.momentId === undefined) return false;
  const hasMoment = await momentsApi.getMoment(record.momentId).then(
    () => true,
    () => false,
  );
  if (!hasMoment || !isCurrent()) return false;
  record.ownerId = ownerId;
  await persist(record);
  return isCurrent();
}

/** Forgets the copy if another window has sent it: then it is no longer on this device. */
async function forgetIfSent(record: RecordingUploadRecoveryRecord): Promise<void> {
  const { recoveryId, durable } = record;
  if (!durable || (await storedCopies.has(recoveryId).catch(() => true))) return;
  if (copiesAtHand.get(recoveryId) === record) copiesAtHand.delete(recoveryId);
  publishNotices();
}

/** The copy, whoever owns it, from the disk if need be. */
export const findCopy = async (
  recoveryId: string,
): Promise<RecordingUploadRecoveryRecord | undefined> =>
  copiesAtHand.get(recoveryId) ??
  parseRecordingRecovery(await storedCopies.get(recoveryId).catch(() => undefined));

/** Every copy that this device holds, whoever owns it: as it is at hand, else as it lies on the disk. */
export async function allCopies(): Promise<RecordingUploadRecoveryRecord[]> {
  const stored = (await storedCopies.getAll().catch(() => []))
    .map(parseRecordingRecovery)
    .filter((copy) => copy !== undefined);
  const copies = [...stored, ...copiesAtHand.values()];
  return [...new Map(copies.map((copy) => [copy.recoveryId, copy])).values()];
}

/** The copy of the signed-in user; nothing when it is somebody else's, or has left this device. */
export async function loadCopy(
  recoveryId: string,
): Promise<RecordingUploadRecoveryRecord | undefined> {
  const isCurrent = periodGuard();
  const atHand = copiesAtHand.get(recoveryId);
  if (atHand) await forgetIfSent(atHand);
  const found = await findCopy(recoveryId);
  if (!found || !isCurrent() || !isVisible(found)) return undefined;
  if (found.ownerId === 0 && !(await claim(found))) return undefined;
  // Somebody else may have read it meanwhile: there is one record for each copy.
  const record = copiesAtHand.get(recoveryId) ?? found;
  copiesAtHand.set(recoveryId, record);
  return record;
}

/**
 * The copy of a recording, with what other windows have achieved for it. Nothing when one of them has sent it: then it is
 * no longer on this device.
 */
export async function readCopyOf(
  recordingId: string,
): Promise<RecordingUploadRecoveryRecord | undefined> {
  const longest = copyOf(recordingId);
  const record = longest && (await loadCopy(longest.recoveryId));
  if (!record?.durable) return record;
  const stored = await storedCopies.get(record.recoveryId).catch(() => undefined);
  const known = parseRecordingRecovery(stored);
  if (!known) return record;
  const { asset, attached, momentId, fallbackMoment, uploadCheckpoint } = known;
  return Object.assign(record, { asset, attached, momentId, fallbackMoment, uploadCheckpoint });
}

/** The id of the copy that a moment waits for. Answers at once. */
export function findRecoveryIdForMoment(momentId: number): string | undefined {
  const atHand = [...copiesAtHand.values()].find(
    (record) => record.momentId === momentId && !record.attached && isVisible(record),
  );
  if (atHand) return copyOf(recordingIdOf(atHand))!.recoveryId;
  const ownerId = currentOwnerId();
  if (ownerId === undefined) return undefined;
  return readCopyIndex().find(
    (entry) =>
      !entry.deletePending &&
      entry.momentId === momentId &&
      (entry.ownerId === ownerId || entry.ownerId === 0),
  )?.recoveryId;
}

/** Takes the copy from this device. One that cannot be deleted stays at hand for the next try. */
export async function removeCopy(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const { recoveryId } = record;
  removed.add(record);
  copiesAtHand.delete(recoveryId);
  busyCopies.delete(recoveryId);
  publishNotices();
  try {
    await storedCopies.delete(recoveryId);
  } catch {
    removed.delete(record);
    copiesAtHand.set(recoveryId, record);
    indexCopy(record, true);
    publishNotices();
    return false;
  } finally {
    savedCopies.tell(recoveryId);
  }
  forgetCopy(recoveryId);
  return true;
}

onCopiesElsewhere(() => {
  for (const record of copiesAtHand.values())
    if (!busyCopies.has(record.recoveryId)) void forgetIfSent(record);
});

/** Writes the copies that only this page holds: there may be room for them by now. */
export async function storeCopiesAgain(): Promise<void> {
  const unsafe = [...copiesAtHand.values()].filter(({ durable }) => !durable);
  await Promise.all(unsafe.map((record) => change(record, {})));
}
