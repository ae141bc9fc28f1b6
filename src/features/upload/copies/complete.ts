/*
 * Takes copies off this device, either because a moment has the audio or because the user drops
 * the recording. Both paths look up the recording's other copies on the disk and stop once the
 * owner has changed. Completion reports a failure as false and leaves the rest for later. Deletion
 * throws instead, and is listed in `runs` while it lasts.
 */
import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { t } from '#i18n/texts.ts';
import { orphanedPcmPrefix, type RecordingUploadRecoveryRecord } from './records.ts';
import { recordingParts } from './recordingParts.ts';
import {
  copiesOf,
  currentOwnerId,
  ownerGuard,
  publishNotices,
  copiesAtHand,
  runs,
} from './copies.ts';
import {
  allCopies,
  change,
  findRecoveryIdForMoment,
  loadCopy,
  removeCopy,
} from './copiesOnDisk.ts';

/** The other copies of the recording, also those that only the disk knows. */
async function otherCopies(
  record: RecordingUploadRecoveryRecord,
): Promise<RecordingUploadRecoveryRecord[]> {
  const { segmentedLocalId, ownerId, recoveryId } = record;
  // Without this check, copies that lack the id would all match each other, since undefined equals
  // undefined.
  if (segmentedLocalId === undefined) return [];
  return (await allCopies()).filter(
    (copy) =>
      copy.segmentedLocalId === segmentedLocalId &&
      copy.ownerId === ownerId &&
      copy.recoveryId !== recoveryId,
  );
}

/** A moment holds the audio: the copy and its shorter ones leave this device. */
export async function completeRecordingUploadRecovery(recoveryId: string): Promise<boolean> {
  const isCurrent = ownerGuard();
  const record = await loadCopy(recoveryId);
  if (!record) return false;
  const { segmentedLocalId, ownerId, fallbackMoment } = record;
  const key = fallbackMoment?.idempotencyKey;
  try {
    if (record.attached && key?.startsWith(orphanedPcmPrefix))
      markPcmRecovered(ownerId, key.slice(orphanedPcmPrefix.length), true);
    if (segmentedLocalId) {
      // Without its parts, a copy that is left here would be sent as well.
      if (!record.attached) await change(record, { attached: true });
      await recordingParts.complete(segmentedLocalId, recoveryId, ownerId);
    }
  } catch {
    // `attached` may already be set by now, so the next `loadRecordingUploadRecoveries` tries
    // again.
    recordingParts.lookAgain();
    return false;
  }
  for (const copy of await otherCopies(record)) {
    if (!isCurrent()) return false;
    // If the record has 5 MB, a copy of 3 MB goes, but one of 5 or 8 MB stays, as a longer one may
    // hold sound that the moment lacks.
    if (copy.file.size < record.file.size) await removeCopy(copy);
  }
  if (!isCurrent()) return false;
  const isRemoved = await removeCopy(record);
  // A busy device may delete it the next time.
  if (!isRemoved) recordingParts.lookAgain();
  return isRemoved;
}

export async function completeManagedRecordingUploadRecovery(momentId: number): Promise<void> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  if (recoveryId) await completeRecordingUploadRecovery(recoveryId);
}

async function discard(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  const isCurrent = ownerGuard();
  const { segmentedLocalId, ownerId } = record;
  const copies = await otherCopies(record);
  if (segmentedLocalId && isCurrent()) await recordingParts.discard(segmentedLocalId, ownerId);
  // The chosen copy goes last, so it is still there for another try if one of the others fails.
  for (const copy of [...copies, record]) {
    const isDeleted = isCurrent() && (await removeCopy(copy));
    if (!isDeleted) throw new Error(t('timeline.queue.deleteFailed'));
  }
  return false;
}

/** The user drops a recording that was never stored anywhere else. */
export async function deleteRecordingUploadRecovery(recoveryId: string): Promise<void> {
  const record = copiesAtHand.get(recoveryId);
  // Deletion takes every copy of the recording, so a run on one of them blocks it.
  const isAllowed =
    record?.ownerId === currentOwnerId() &&
    record?.state === 'ACTION_REQUIRED' &&
    !copiesOf(record).some((copy) => runs.has(copy.recoveryId));
  if (!record || !isAllowed) throw new Error(t('timeline.queue.deleteFailed'));
  const run = discard(record);
  // `discard` has only reached its first await, so no second call can slip in before this.
  runs.set(recoveryId, run);
  publishNotices();
  try {
    await run;
  } finally {
    // `forgetCopies` may have cleared `runs` in the meantime, and a newer run under this id must
    // stay.
    if (runs.get(recoveryId) === run) runs.delete(recoveryId);
    publishNotices();
  }
}
