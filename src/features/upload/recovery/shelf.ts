import { oneAfterAnother } from '#base/oneAfterAnother.ts';
import { momentsApi } from '#records/moments/api.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { type RecordingUploadRecoveryItem, useRecordingUploadRecoveryNotices } from './notices.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  parseRecordingRecovery,
  type RecordingUploadRecoveryRecord,
  serializeRecordingRecovery,
} from './records.ts';
import { storedRecoveries } from './recoveryDatabase.ts';
import {
  forgetRecovery,
  indexRecovery,
  onRecoveriesElsewhere,
  readRecoveryIndex,
} from './recoveryIndex.ts';

/** The copies that are at hand, by id. */
export const recoveries = new Map<string, RecordingUploadRecoveryRecord>();
/** The upload or the deletion that goes on for a copy: never two at a time. */
export const runs = new Map<string, Promise<boolean>>();
/** Copies that are just being registered. */
export const registrations = oneAfterAnother();

/** Whose copies these are. A new object for each time that somebody becomes the owner. */
let owner: { id?: number } = {};

export const currentOwnerId = (): number | undefined => owner.id;

/** Taken before asynchronous work; tells afterwards whether the copies still belong to the same owner. */
export function ownerGuard(): () => boolean {
  const taken = owner;
  return () => taken === owner;
}

export function setOwner(id: number): void {
  if (owner.id !== id) owner = { id };
  publishNotices();
}

export const isVisible = (record: RecordingUploadRecoveryRecord): boolean =>
  owner.id !== undefined && (record.ownerId === owner.id || record.ownerId === 0);

/** The copies of one recording, itself among them. */
export const copiesOf = (record: RecordingUploadRecoveryRecord): RecordingUploadRecoveryRecord[] =>
  [...recoveries.values()].filter(
    (each) =>
      each === record ||
      (record.segmentedLocalId !== undefined &&
        each.segmentedLocalId === record.segmentedLocalId &&
        each.ownerId === record.ownerId),
  );

/** A recording may have been copied again after it had grown. Only its longest copy is shown and sent. */
export const largestRecoveryCopy = (
  record: RecordingUploadRecoveryRecord,
): RecordingUploadRecoveryRecord =>
  copiesOf(record).reduce((best, each) => (each.file.size > best.file.size ? each : best), record);

const isShown = (record: RecordingUploadRecoveryRecord): boolean =>
  isVisible(record) &&
  !record.attached &&
  (record.state !== 'STANDBY' || record.progress !== undefined || runs.has(record.recoveryId)) &&
  largestRecoveryCopy(record) === record;

const toItem = (record: RecordingUploadRecoveryRecord): RecordingUploadRecoveryItem => ({
  recoveryId: record.recoveryId,
  durable: record.durable,
  partial: record.partial,
  filename: record.file.name,
  sizeBytes: record.file.size,
  createdAt: record.createdAt,
  lastError: record.lastError,
  segmentedLocalId: record.segmentedLocalId,
  requiresNewMomentConfirmation: needsNewMomentConfirmation(record),
  progress: record.progress,
  state: record.state,
  uploading:
    record.state !== 'CLOUD_PROCESSING' &&
    (runs.has(record.recoveryId) || record.progress !== undefined),
});

/** Shows what waits, first what the user can do something about. */
export function publishNotices(): void {
  const items = [...recoveries.values()]
    .filter(isShown)
    .toSorted(
      (one, other) =>
        Number(isSentElsewhere(one)) - Number(isSentElsewhere(other)) ||
        one.createdAt - other.createdAt,
    )
    .map(toItem);
  useRecordingUploadRecoveryNotices.setState({ items });
}

const savedListeners = new Set<(recoveryId: string) => void>();

/** Calls the listener whenever a copy has reached the disk, or left this device. Gives its removal. */
export function subscribeRecordingUploadRecoverySaved(
  listener: (recoveryId: string) => void,
): () => void {
  savedListeners.add(listener);
  return () => void savedListeners.delete(listener);
}

export function tellSaved(recoveryId: string): void {
  for (const listener of savedListeners) listener(recoveryId);
}

/** Copies that were removed while a write of theirs was on its way. */
const removed = new WeakSet<RecordingUploadRecoveryRecord>();

/** Reads the file back, so that the disk holds the bytes and no longer the memory. */
async function releaseMemory(record: RecordingUploadRecoveryRecord, file: File): Promise<void> {
  const stored = parseRecordingRecovery(await storedRecoveries.get(record.recoveryId));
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
    const isStored = await storedRecoveries.put(() =>
      removed.has(record) ? undefined : serializeRecordingRecovery(record),
    );
    if (!isStored) return false;
  } catch {
    record.durable = false;
    return false;
  }
  record.durable = true;
  await releaseMemory(record, file).catch(() => {});
  if (removed.has(record)) return false;
  indexRecovery(record);
  tellSaved(record.recoveryId);
  return true;
}

/** Changes the copy, on the disk too, and shows it. */
export async function change(
  record: RecordingUploadRecoveryRecord,
  changes: Partial<RecordingUploadRecoveryRecord>,
): Promise<boolean> {
  Object.assign(record, changes);
  publishNotices();
  const isStored = await persist(record);
  publishNotices();
  return isStored;
}

/** A copy without an owner belongs to whoever has its moment. */
async function claim(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const isCurrent = ownerGuard();
  if (owner.id === undefined || record.momentId === undefined) return false;
  const hasMoment = await momentsApi.getMoment(record.momentId).then(
    () => true,
    () => false,
  );
  if (!hasMoment || !isCurrent()) return false;
  record.ownerId = owner.id;
  await persist(record);
  return isCurrent();
}

/** The copy, from the disk if need be; nothing when it is somebody else's. */
export async function loadRecovery(
  recoveryId: string,
): Promise<RecordingUploadRecoveryRecord | undefined> {
  const isCurrent = ownerGuard();
  const found =
    recoveries.get(recoveryId) ??
    parseRecordingRecovery(await storedRecoveries.get(recoveryId).catch(() => undefined));
  if (!found || !isCurrent() || !isVisible(found)) return undefined;
  if (found.ownerId === 0 && !(await claim(found))) return undefined;
  // Somebody else may have read it meanwhile: there is one record for each copy.
  const record = recoveries.get(recoveryId) ?? found;
  recoveries.set(recoveryId, record);
  return record;
}

/** The id of the copy that a moment waits for. Answers at once. */
export function findRecoveryIdForMoment(momentId: number): string | undefined {
  const atHand = [...recoveries.values()].find(
    (record) => record.momentId === momentId && isVisible(record),
  );
  if (atHand) return largestRecoveryCopy(atHand).recoveryId;
  if (owner.id === undefined) return undefined;
  return readRecoveryIndex().find(
    (entry) =>
      !entry.deletePending &&
      entry.momentId === momentId &&
      (entry.ownerId === owner.id || entry.ownerId === 0),
  )?.recoveryId;
}

/** Takes the copy from this device. One that cannot be deleted is at least offered to nobody. */
export async function removeRecovery(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const { recoveryId } = record;
  removed.add(record);
  recoveries.delete(recoveryId);
  runs.delete(recoveryId);
  publishNotices();
  try {
    await storedRecoveries.delete(recoveryId);
  } catch {
    indexRecovery(record, true);
    return false;
  } finally {
    tellSaved(recoveryId);
  }
  forgetRecovery(recoveryId);
  return true;
}

/** Ends the work for this owner. What only the memory holds stays there until its owner comes back. */
export function deactivateRecordingUploadRecoveries(): void {
  owner = {};
  runs.clear();
  for (const record of recoveries.values()) {
    if (record.durable) recoveries.delete(record.recoveryId);
    else Object.assign(record, { state: 'WAITING_FOR_NETWORK', progress: undefined });
  }
  publishNotices();
}

onSessionReset(deactivateRecordingUploadRecoveries);

/** What another window has sent is no longer on this device, and not to be shown here. */
async function dropSentElsewhere(): Promise<void> {
  for (const record of recoveries.values()) {
    if (!record.durable || runs.has(record.recoveryId)) continue;
    const stored = await storedRecoveries.get(record.recoveryId).catch(() => record);
    if (stored === undefined) recoveries.delete(record.recoveryId);
  }
  publishNotices();
}

onRecoveriesElsewhere(() => void dropSentElsewhere());
