/*
 * Sends a stored copy of a recording in parts, going on with an earlier plan where that is
 * possible. The copy is checked first, then any running pass is awaited, then takeUp settles,
 * keeps or replaces the plan inside whileSyncing, and only after that a sync pass is run. The
 * manifest is what ties these steps together, and it is read again after each stretch of work that
 * may have changed it. COMPLETED and FINALIZING need no more sending; UPLOADING means that later
 * passes carry on.
 */
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { t } from '#i18n/texts.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import { findRecordingUpload } from '../../recording/calls.ts';
import { RecordingUploadRefusal } from '../../recording/retryable.ts';
import {
  linkRecordingUploadRecoveryMultipart,
  markRecordingUploadRecoveryMultipartUploading,
} from '../../copies/marks.ts';
import { loadRecordingUploadRecoverySource, type CopySource } from '../../copies/source.ts';
import { abortUploadIfThere } from '../device/discard.ts';
import { RecordingOwnerChangedError, SupersededRecordingBackupError } from '../failures.ts';
import { whileSyncing } from '../locks.ts';
import { currentPass, runSegmentedRecordingSync, takeAttachedMoment } from './passes.ts';
import { currentPeriod } from '../period.ts';
import { buildRecordingMultipartPlan } from './plan.ts';
import type { SegmentedRecordingManifest } from '../device/records.ts';
import { cancelSegmentedSync, scheduleSegmentedSync } from './schedule.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { attachOrFail, settleUpload } from './settled.ts';
import { waitUnlessAborted } from '#base/abortable.ts';
import { firstRetryDelay } from '../retries.ts';
import { RecordingWork } from '../work.ts';

export type RecordingResumeState = 'COMPLETED' | 'FINALIZING' | 'UPLOADING';

async function loadSource(recoveryId: string): Promise<CopySource> {
  const source = await loadRecordingUploadRecoverySource(recoveryId);
  if (!source) throw new Error(t('errors.recordingRecoveryUnavailable'));
  // This error type matters to callers: recordingUploadNeedsUserAction does not count a changed
  // owner as something the user must act on.
  if (source.ownerId !== currentPeriod().ownerId)
    throw new RecordingOwnerChangedError('Recording owner session changed');
  if (source.requiresNewMomentConfirmation)
    throw new Error(t('recordingRecovery.attachmentUnavailable'));
  return source;
}

async function beginPlan(
  work: RecordingWork,
  source: CopySource,
  existing: SegmentedRecordingManifest | undefined,
  upload: RecordingUpload | undefined,
): Promise<void> {
  const { recoveryId } = source;
  const { manifest, parts } = buildRecordingMultipartPlan(source, work.localId, existing);
  // The link comes first. If it cannot be stored, the old upload has not been aborted and the old
  // records have not been replaced.
  if (!(await work.after(linkRecordingUploadRecoveryMultipart(recoveryId, work.localId))))
    throw new Error(t('errors.recordingRecoveryStorageFailed'));
  if (upload?.status === Status.OPEN)
    await work.after(abortUploadIfThere(upload.recordingUploadId, work.signal));
  // Timer and noted moment belong to the plan being replaced. A moment left behind would make the
  // resume report COMPLETED after its pass, though the new plan had not been sent.
  cancelSegmentedSync(work.localId);
  takeAttachedMoment(work.localId);
  await work.after(segmentedRecordings.replaceRecording(manifest, parts));
}

/** Goes on where the last try ended, or begins anew, while no other window works on the recording. */
async function takeUp(work: RecordingWork, recoveryId: string): Promise<RecordingResumeState> {
  const source = await work.after(loadRecordingUploadRecoverySource(recoveryId));
  // While this window waited for its turn, another one has delivered it.
  if (!source) return 'COMPLETED';
  const manifest = await work.after(segmentedRecordings.getManifest(work.localId));
  if (manifest && (manifest.discardPending || !work.isFor(manifest.ownerId)))
    throw new Error(t('errors.recordingRecoveryUnavailable'));
  // Without a manifest both sides are false, and the code goes on to make a first plan.
  if (manifest?.asset || manifest?.attachedMomentId !== undefined)
    return attachOrFail(work, await work.update({ attachmentTargetConfirmed: true }));
  const upload = await work.after(findRecordingUpload(manifest?.recordingUploadId, work.signal));
  const settled = upload && (await settleUpload(work, upload));
  if (settled) return settled;

  // The old plan is kept only if it was made from this very copy, has not failed, and has either
  // no upload yet or one that is still open. An expired upload, for example, passes settleUpload
  // with nothing and leads to a new plan here.
  const goesOn =
    manifest?.multipartSource?.recoveryId === recoveryId &&
    manifest.phase !== 'FAILED' &&
    (!manifest.recordingUploadId || upload?.status === Status.OPEN);
  if (!goesOn) await beginPlan(work, source, manifest, upload);
  await markRecordingUploadRecoveryMultipartUploading(recoveryId);
  // Read again because beginPlan may have replaced the manifest. The timer starts a pass after one
  // second even if the caller does not get to run its own; advance cancels it as soon as the
  // service has answered.
  const current = await work.after(segmentedRecordings.getManifest(work.localId));
  if (current) scheduleSegmentedSync(current, 1000);
  return 'UPLOADING';
}

/** Sends the copy of a recording in parts, from wherever the last try ended. */
export async function resumeRecordingMultipartFromBackup(
  recoveryId: string,
  signal?: AbortSignal,
): Promise<RecordingResumeState> {
  const source = await loadSource(recoveryId);
  // A copy without a recording id gets a fixed one, such as recovery-a1 for the copy a1, so that
  // each later try finds the same manifest and the same running pass.
  const localId = source.segmentedLocalId ?? `recovery-${recoveryId}`;
  await waitUnlessAborted(currentPass(localId), signal);
  if (takeAttachedMoment(localId) !== undefined) return 'COMPLETED';
  const work = new RecordingWork(localId);
  try {
    const state = await waitUnlessAborted(
      whileSyncing(localId, () => takeUp(work, recoveryId)),
      signal,
    );
    if (state !== 'UPLOADING') return state;
  } catch (failure) {
    // Starts from the beginning, so that the copy and its recording id are loaded anew and not
    // taken from the outdated source.
    if (failure instanceof SupersededRecordingBackupError)
      return resumeRecordingMultipartFromBackup(recoveryId, signal);
    const manifest = await segmentedRecordings.getManifest(localId);
    // Keeps the upload going in the background although this call fails. For a manifest in phase
    // FAILED no timer is set.
    if (manifest && !manifest.discardPending) scheduleSegmentedSync(manifest, firstRetryDelay);
    throw failure;
  }

  // The failure is kept as a value, because an abort and a moment reached in the meantime both
  // take precedence over it.
  const failure = await waitUnlessAborted(runSegmentedRecordingSync(localId), signal).then(
    () => undefined,
    (thrown: unknown) => thrown,
  );
  signal?.throwIfAborted();
  if (takeAttachedMoment(localId) !== undefined) return 'COMPLETED';
  const manifest = await segmentedRecordings.getManifest(localId);
  // Other failures are not thrown while the manifest has not failed: the caller is told FINALIZING
  // or UPLOADING instead.
  if (failure && (isNetworkFailure(failure) || manifest?.phase === 'FAILED')) throw failure;
  // A pass can end without a failure and still leave FAILED behind, for example when it returned
  // at once because of directFallbackPending.
  if (manifest?.phase === 'FAILED')
    throw new RecordingUploadRefusal(manifest.error ?? 'Recording upload failed');
  return manifest?.phase === 'FINALIZING' ? 'FINALIZING' : 'UPLOADING';
}
