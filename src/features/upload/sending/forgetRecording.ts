import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { t } from '#i18n/texts.ts';
import {
  busyCopies,
  copiesAtHand,
  currentOwnerId,
  publishNotices,
  recordingIdOf,
} from '../record/copiesAtHand.ts';
import {
  allCopies,
  change,
  findRecoveryIdForMoment,
  loadCopy,
  removeCopy,
} from '../record/copiesOnDisk.ts';
import { orphanedPcmPrefix, type RecordingUploadRecoveryRecord } from '../record/copy.ts';
import { deleteLocalRecording, discardSegmentedRecording } from './discard.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';
import { currentPeriod, periodGuard } from '../record/period.ts';

/** The copies of a recording, also those that only the disk knows. */
async function copiesOf(localId: string): Promise<RecordingUploadRecoveryRecord[]> {
  const ownerId = currentOwnerId();
  return (await allCopies()).filter(
    (copy) => recordingIdOf(copy) === localId && (copy.ownerId === ownerId || copy.ownerId === 0),
  );
}

/** The service has all that live sound could have added to the moment. */
async function markLiveSoundRecovered(
  localId: string,
  copies: RecordingUploadRecoveryRecord[],
): Promise<void> {
  for (const { ownerId, attached, fallbackMoment } of copies) {
    const key = fallbackMoment?.idempotencyKey ?? '';
    if (attached && key.startsWith(orphanedPcmPrefix))
      markPcmRecovered(ownerId, key.slice(orphanedPcmPrefix.length), true);
  }
  const pieces = await segmentedRecordings.getManifest(localId);
  if (
    pieces?.attachedMomentId !== undefined &&
    pieces.orphanedRecordingId &&
    pieces.coversArchivedPcm
  )
    markPcmRecovered(pieces.ownerId, pieces.orphanedRecordingId);
}

/** A moment has the sound, or needs it no longer: it leaves this device. Fails where that does not let go of it yet. */
export async function forgetRecording(localId: string): Promise<void> {
  const isCurrent = periodGuard();
  const copies = await copiesOf(localId);
  await markLiveSoundRecovered(localId, copies);
  const sent = copies.filter(({ attached }) => attached);
  const longest = sent.length > 0 ? Math.max(...sent.map(({ file }) => file.size)) : Infinity;
  const arrived = copies.filter(({ file }) => file.size <= longest);
  // Without its pieces, a copy that is left here would be sent as well.
  for (const copy of arrived) if (!copy.attached) await change(copy, { attached: true });
  await deleteLocalRecording(localId);
  for (const copy of arrived)
    if (isCurrent() && !(await removeCopy(copy))) throw new Error('The copy could not be deleted');
  // One that has grown meanwhile is another one.
  if (arrived.length < copies.length) currentPeriod().saved.delete(localId);
}

/** A moment is gone: what waits here for it has nowhere to go. */
export async function forgetRecordingOfMoment(momentId: number): Promise<void> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  const copy = recoveryId && (await loadCopy(recoveryId));
  if (copy) await forgetRecording(recordingIdOf(copy));
}

/** The user drops a recording that was never stored anywhere else. */
export async function deleteRecordingUploadRecovery(recoveryId: string): Promise<void> {
  const isCurrent = periodGuard();
  const record = copiesAtHand.get(recoveryId);
  const isAllowed =
    record?.ownerId === currentOwnerId() &&
    record?.state === 'ACTION_REQUIRED' &&
    !busyCopies.has(recoveryId);
  if (!record || !isAllowed) throw new Error(t('timeline.queue.deleteFailed'));
  busyCopies.add(recoveryId);
  publishNotices();
  try {
    const localId = recordingIdOf(record);
    const copies = await copiesOf(localId);
    if (isCurrent()) await discardSegmentedRecording(localId);
    for (const copy of copies)
      if (!isCurrent() || !(await removeCopy(copy)))
        throw new Error(t('timeline.queue.deleteFailed'));
  } finally {
    busyCopies.delete(recoveryId);
    publishNotices();
  }
}
