/*
 * Moves a recording from sending in pieces to sending as one whole file, and clears the device
 * once that file has arrived. The preparation stops the timer, waits for the running pass and
 * then, inside whileSyncing, either settles what the service already holds or marks the manifest
 * with directFallbackPending, on which later sync passes turn back at once. COMPLETED and
 * FINALIZING tell the caller that the pieces have got there, READY that the whole file may go. The
 * two functions at the end act only when the stored owner is the one given.
 */
import { RecordingUploadStatus as Status } from '#schema/vorlane/recording/v1/upload_pb.ts';
import { assertDirectUploadSize } from '#models/assets/uploadErrors.ts';
import { findRecordingUpload } from '../../recording/calls.ts';
import { markRecordingUploadRecoveryActionRequired } from '../../copies/marks.ts';
import { recordingParts } from '../../copies/recordingParts.ts';
import { loadRecordingUploadRecoverySource } from '../../copies/source.ts';
import {
  abortUploadIfThere,
  deleteLocalRecording,
  discardSegmentedRecording,
} from '../device/discard.ts';
import {
  RecordingOwnerChangedError,
  SilentDatabaseError,
  SupersededRecordingBackupError,
} from '../failures.ts';
import { whileSyncing } from '../locks.ts';
import { currentPass, takeAttachedMoment } from './passes.ts';
import { cancelSegmentedSync, scheduleSegmentedSync } from './schedule.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { attachOrFail, settleUpload } from './settled.ts';
import { waitUnlessAborted } from '#base/abortable.ts';
import { RecordingWork } from '../work.ts';
import { segmentedRetryDelay } from '../retries.ts';

export type DirectFallbackState = 'COMPLETED' | 'FINALIZING' | 'READY';

async function endUpload(work: RecordingWork, fileSize?: number): Promise<DirectFallbackState> {
  cancelSegmentedSync(work.localId);
  const found = await work.after(segmentedRecordings.getManifest(work.localId));
  if (!found) return 'READY';
  if (!work.isFor(found.ownerId))
    throw new RecordingOwnerChangedError('Recording owner session changed');
  const manifest = await work.update({ attachmentTargetConfirmed: true });
  if (manifest.asset || manifest.attachedMomentId !== undefined)
    return attachOrFail(work, manifest);

  const { recordingUploadId, localBackupRecoveryId } = manifest;
  if (recordingUploadId) {
    const upload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
    const settled = upload && (await settleUpload(work, upload));
    // settleUpload gives nothing for an upload that is open, failed, aborted or expired, so only
    // those go on to the fallback.
    if (settled) return settled;
    // Checked before the abort: if the size is refused here, the upload in pieces is still open
    // and the manifest unmarked, so the caller's catch can schedule it again.
    if (fileSize !== undefined) assertDirectUploadSize(fileSize);
    if (upload?.status === Status.OPEN)
      await work.after(abortUploadIfThere(recordingUploadId, work.signal));
    if (localBackupRecoveryId)
      await markRecordingUploadRecoveryActionRequired(localBackupRecoveryId);
  }
  // A recording that never began an upload has skipped the block above, so its size is checked
  // here, before the manifest is marked.
  if (fileSize !== undefined) assertDirectUploadSize(fileSize);
  // With FAILED, scheduleSegmentedSync sets no more timers; with directFallbackPending, a pass
  // started in another way returns before it asks the service.
  await work.update({ directFallbackPending: true, phase: 'FAILED' });
  return 'READY';
}

/** Ends the upload in pieces, so that the whole file can be sent instead: READY. Unless it has arrived already. */
export async function prepareSegmentedRecordingDirectFallback(
  localId: string,
  signal?: AbortSignal,
  fileSize?: number,
): Promise<DirectFallbackState> {
  const work = new RecordingWork(localId);
  cancelSegmentedSync(localId);
  // The timer is cancelled first, so that it starts no new pass during this wait. A failure of the
  // running pass is swallowed by currentPass and does not stop the fallback.
  await waitUnlessAborted(currentPass(localId), signal);
  work.check();
  // The pass just waited for may have delivered the recording. Then there is nothing left to send.
  if (takeAttachedMoment(localId) !== undefined) return 'COMPLETED';
  try {
    return await waitUnlessAborted(
      whileSyncing(localId, () => endUpload(work, fileSize)),
      signal,
    );
  } catch (failure) {
    if (failure instanceof SupersededRecordingBackupError) return 'READY';
    // What the service has of the pieces it forgets by itself.
    if (failure instanceof SilentDatabaseError) return 'READY';
    const manifest = await segmentedRecordings.getManifest(localId);
    if (work.isCurrent() && manifest && !manifest.discardPending) {
      // A failed manifest would get no timer, so the parts queue is told to look again. Otherwise
      // the timer cancelled at the start is replaced: with retryRound 2 the delay is that of round
      // 3.
      if (manifest.phase === 'FAILED') recordingParts.lookAgain();
      else scheduleSegmentedSync(manifest, segmentedRetryDelay(manifest.retryRound + 1));
    }
    throw failure;
  }
}

/**
 * The copy has reached its moment: nothing of the recording is needed any more, unless a longer copy still waits. An
 * upload in pieces may be what calls this, at its own end, so that this waits for none.
 */
export async function completeSegmentedRecordingDirectFallback(
  localId: string,
  recoveryId: string,
  ownerId: number,
): Promise<void> {
  const manifest = await segmentedRecordings.getManifest(localId);
  // A missing manifest gives undefined here, which differs from every owner id, so nothing is
  // deleted.
  if (manifest?.ownerId !== ownerId) return;
  const linkedId = manifest.localBackupRecoveryId;
  if (linkedId && linkedId !== recoveryId) {
    const [linked, delivered] = await Promise.all(
      [linkedId, recoveryId].map(loadRecordingUploadRecoverySource),
    );
    // If the delivered copy has 40 MB and the linked one 55 MB, the recording stays. With equal
    // sizes, or when one of the two cannot be loaded, it is deleted.
    if (linked && delivered && linked.file.size > delivered.file.size) return;
  }
  await deleteLocalRecording(localId);
}

/** The user has deleted the copy, and with it the recording. */
export async function discardSegmentedRecordingRecovery(
  localId: string,
  ownerId: number,
): Promise<void> {
  const manifest = await segmentedRecordings.getManifest(localId);
  if (manifest?.ownerId === ownerId) await discardSegmentedRecording(localId);
}
