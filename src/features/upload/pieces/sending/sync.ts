/*
 * Does one pass for a recording: from the stored manifest to the service, and back into the
 * manifest. advance finds or creates the upload and acts on its status, send chooses between parts
 * and segments, and their results are written as partial changes through work.update. Once there
 * is an asset, the recording is attached to its moment; until then the pass shows its state and
 * sets a timer where one is needed. Failures go through noteFailure, which decides between giving
 * up and a later try, and are then thrown on. Passes for one recording must not overlap, which
 * runPass ensures with the sync lock.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import { randomUuid } from '#base/random.ts';
import { parseMomentAsset } from '#models/moments/moment.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import {
  abortRecordingUpload,
  createRecordingUpload,
  findRecordingUpload,
  getRecordingUpload,
} from '../../recording/calls.ts';
import { RecordingUploadRefusal } from '../../recording/retryable.ts';
import {
  markRecordingUploadRecoveryActionRequired,
  markRecordingUploadRecoveryCloudProcessing,
  markRecordingUploadRecoveryMultipartUploading,
  markRecordingUploadRecoveryWaiting,
  pauseRecordingUploadRecoveryProgress,
} from '../../copies/marks.ts';
import { copiesAtHand } from '../../copies/copies.ts';
import { recordingParts } from '../../copies/recordingParts.ts';
import { currentPeriod } from '../period.ts';
import { attachUploadedRecording, waitsForConsent } from './attach.ts';
import { discardSegmentedRecording } from '../device/discard.ts';
import { RecordingOwnerChangedError } from '../failures.ts';
import { isPermanentMultipartFailure, uploadRecordingMultipartParts } from './multipart.ts';
import { copyIdOf, isBeingCaptured, type SegmentedRecordingManifest } from '../device/records.ts';
import { cancelSegmentedSync, scheduleSegmentedSync } from './schedule.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { uploadRecordingSegments } from './segments.ts';
import { nextRetry, noRetry } from '../retries.ts';
import type { RecordingWork } from '../work.ts';

const nextLookMs = 2000;

/** What to note while the service puts the recording together. */
export function finalizingChanges(upload?: RecordingUpload): Partial<SegmentedRecordingManifest> {
  // A time from the service counts only if it lies ahead. With the clock at 50000, a wanted 80000
  // is kept, while 40000 or none at all gives 52000, so the next look is never set in the past.
  const wanted = upload?.nextRetryAt ? timestampMs(upload.nextRetryAt) : 0;
  return {
    phase: 'FINALIZING',
    nextRetryAt: wanted > Date.now() ? wanted : Date.now() + nextLookMs,
    error: upload?.processingError?.message || undefined,
  };
}

export function completedChanges({ asset }: RecordingUpload): Partial<SegmentedRecordingManifest> {
  // Keeps a manifest from being marked COMPLETED without the asset that attaching needs.
  if (!asset) throw new Error('Completed recording has no asset');
  return { phase: 'COMPLETED', asset: parseMomentAsset(asset) };
}

/**
 * Whatever is not COMPLETED counts as finalizing, even an answer without an upload. The next pass
 * asks for the real status and corrects this if need be.
 */
const outcomeChanges = (upload?: RecordingUpload) =>
  upload?.status === Status.COMPLETED ? completedChanges(upload) : finalizingChanges(upload);

async function beginUpload(work: RecordingWork, manifest: SegmentedRecordingManifest) {
  const upload = await createRecordingUpload(manifest, work.signal);
  const { recordingUploadId } = upload;
  try {
    await work.update({ recordingUploadId, ...noRetry });
  } catch (failure) {
    // If the recording was removed or marked for discarding while the upload was being created,
    // its id is stored nowhere, so the upload is ended here. A failing abort is ignored, so that
    // the first failure is the one thrown.
    const latest = await segmentedRecordings.getManifest(work.localId);
    if (!latest || latest.discardPending)
      await abortRecordingUpload(recordingUploadId).catch(() => {});
    throw failure;
  }
  // An upload that is not open right after its creation is looked up once more, and advance acts
  // on that answer.
  return upload.status === Status.OPEN
    ? upload
    : work.after(getRecordingUpload(recordingUploadId, work.signal));
}

/** The service has forgotten the upload: all that is here is sent anew. */
async function startOver(work: RecordingWork): Promise<SegmentedRecordingManifest> {
  const { localId } = work;
  const unsent = { phase: 'LOCAL_ONLY', ...noRetry } as const;
  // Parts and segments are reset first, the manifest last. If this is interrupted, the old
  // recordingUploadId is still stored, so the next pass again finds no upload for it and starts
  // over.
  await segmentedRecordings.updateMultipartParts(localId, () => unsent);
  for (const { id } of await segmentedRecordings.getSegments(localId))
    await segmentedRecordings.updateSegment(id, { phase: 'LOCAL_ONLY' });
  return work.update({ recordingUploadId: undefined, idempotencyKey: randomUuid() });
}

/** The service could not make a file of the parts. The segments may do. */
async function beginAgainWithSegments(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
): Promise<boolean> {
  const { uploadMode, multipartSealed, multipartSource, expectedSegmentCount: count } = manifest;
  // Only a sealed multipart recording with segments of its own qualifies. One made from a stored
  // copy has multipartSource and is refused, and the caller then reports the failure.
  if (uploadMode !== 'MULTIPART' || !multipartSealed || multipartSource || count === 0)
    return false;
  const segments = await work.after(segmentedRecordings.getSegments(work.localId));
  // The segments must run from 1 to count without a gap. With count 3, the sequences 1, 2, 3 pass;
  // 1, 2, 4 fail because index 2 expects 3; 1, 2 fail by their number. An empty blob fails as
  // well.
  const isWhole =
    segments.length === count &&
    segments.every(({ sequence, blob }, index) => sequence === index + 1 && blob.size > 0);
  if (!isWhole) return false;
  // Done before the manifest changes: if interrupted, the manifest still names the failed upload,
  // and the next pass comes here again.
  for (const { id } of segments)
    await work.after(segmentedRecordings.updateSegment(id, { phase: 'LOCAL_ONLY' }));
  // The id is cleared so that the next pass creates a new upload, and the new idempotencyKey keeps
  // that request from being taken for a repeat of the old one.
  const restarted = await work.update({
    uploadMode: 'SEGMENTS',
    multipartSealed: false,
    recordingUploadId: undefined,
    idempotencyKey: randomUuid(),
    phase: 'SEALED',
    error: undefined,
  });
  scheduleSegmentedSync(restarted, nextLookMs);
  return true;
}

/** Sends what is left of a recording that the service still takes. Nothing when the next pass is set already. */
async function send(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
  upload: RecordingUpload,
): Promise<SegmentedRecordingManifest | undefined> {
  let current = manifest;
  if (current.uploadMode === 'MULTIPART') {
    try {
      const outcome = await uploadRecordingMultipartParts(work, current);
      if (outcome === 'WAITING') return undefined;
      if (outcome === 'CAPTURING') return current;
      // The await inside the try matters: a failure while writing the outcome also reaches the
      // catch below.
      return await work.update(outcomeChanges(outcome.recordingUpload));
    } catch (failure) {
      const latest = await work.after(segmentedRecordings.getManifest(work.localId));
      // The recording may have ended while its parts were on their way.
      const hasSegments = latest && !isBeingCaptured(latest) && latest.expectedSegmentCount > 0;
      // Segments take over only after a permanent failure, for a recording that has ended, has
      // segments and does not come from a stored copy. Everything else goes to noteFailure.
      if (!isPermanentMultipartFailure(failure) || current.multipartSource || !hasSegments)
        throw failure;
      // recordingUploadId stays, unlike in beginAgainWithSegments: the segments go into the same
      // upload, which is still open.
      current = await work.update({
        uploadMode: 'SEGMENTS',
        multipartSealed: false,
        error: thrownMessage(failure),
      });
    }
  }
  const answer = await uploadRecordingSegments(work, current, upload);
  // Without an answer the manifest goes back as it was, and a SEALED one then gets its next timer
  // in syncSegmentedRecording.
  return answer ? work.update(outcomeChanges(answer.recordingUpload)) : current;
}

async function advance(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
): Promise<SegmentedRecordingManifest | undefined> {
  const { recordingUploadId } = manifest;
  // Two cases lead to a new upload: a stored id that the service no longer finds, for which
  // everything is reset first, and no id at all, for which the manifest is used as it is.
  const upload =
    (await work.after(findRecordingUpload(recordingUploadId, work.signal))) ??
    (await beginUpload(work, recordingUploadId ? await startOver(work) : manifest));
  // An old timer has to go, because scheduling without a delay leaves an existing timer in place
  // and the new nextRetryAt would have no effect.
  cancelSegmentedSync(work.localId);
  // A service that answers ends all waiting.
  const current = await work.update(noRetry);
  switch (upload.status) {
    case Status.COMPLETED:
      return work.update(completedChanges(upload));
    case Status.FINALIZING:
    // A service that does not say how far it is may say so the next time.
    case Status.UNSPECIFIED:
      return work.update(finalizingChanges(upload));
    case Status.OPEN:
      return send(work, current, upload);
    default:
      // Only FAILED gets a second try with segments, and undefined ends the pass because its timer
      // is already set. Aborted and expired uploads are refused.
      if (upload.status === Status.FAILED && (await beginAgainWithSegments(work, current)))
        return undefined;
      throw new RecordingUploadRefusal(
        upload.processingError?.message || 'Recording upload can no longer continue',
      );
  }
}

/** Lets the upload queue say what the recording waits for. */
async function showState({
  phase,
  localBackupRecoveryId,
  multipartSource,
}: SegmentedRecordingManifest): Promise<void> {
  // A finalizing recording without a linked copy falls through to the second branch, which still
  // applies if it was made from a copy.
  if (phase === 'FINALIZING' && localBackupRecoveryId)
    await markRecordingUploadRecoveryCloudProcessing(localBackupRecoveryId);
  else if (multipartSource && phase !== 'FAILED')
    await markRecordingUploadRecoveryMultipartUploading(multipartSource.recoveryId);
}

async function noteFailure(localId: string, failure: unknown): Promise<void> {
  const isOffline = !navigator.onLine;
  // The decision is made inside the update, on the latest manifest, since the phase may have
  // changed while the pass was running.
  const manifest = await segmentedRecordings.updateManifest(localId, (latest) => {
    const { phase } = latest;
    // The error noted first is kept.
    if (phase === 'FAILED') return {};
    // While the recording is still being captured, even a permanent failure only leads to another
    // try.
    if (isPermanentMultipartFailure(failure) && !isBeingCaptured(latest))
      return { phase: 'FAILED', error: thrownMessage(failure) };
    // Capturing and finalizing go on regardless of a failed request, so WAITING_FOR_NETWORK must
    // not overwrite them.
    const keepsPhase = isBeingCaptured(latest) || phase === 'FINALIZING';
    const retry = nextRetry(latest, failure);
    return {
      ...retry,
      phase: keepsPhase ? phase : 'WAITING_FOR_NETWORK',
      // The next pass comes with the network.
      nextRetryAt: isOffline ? undefined : retry.nextRetryAt,
    };
  });
  if (!manifest || manifest.phase === 'FAILED' || isOffline) cancelSegmentedSync(localId);
  else scheduleSegmentedSync(manifest);
  const copyId = manifest && copyIdOf(manifest);
  if (!copyId) return;
  if (manifest.phase === 'FAILED') {
    await markRecordingUploadRecoveryActionRequired(copyId, failure);
    // The copy may still be sent, at once if it is at hand. The page that has recorded it does so itself.
    if (!currentPeriod().live.has(localId))
      recordingParts.lookAgain(copiesAtHand.has(copyId) ? 0 : undefined);
  } else if (isOffline) await markRecordingUploadRecoveryWaiting(copyId);
  else await pauseRecordingUploadRecoveryProgress(copyId);
}

/**
 * Does for a recording what can be done now, and sets when to go on. Returns the moment that holds it, once there is one.
 */
export async function syncSegmentedRecording(work: RecordingWork): Promise<number | undefined> {
  const manifest = await segmentedRecordings.getManifest(work.localId);
  // This comes before the discard check, so a recording waiting for its whole file is left alone
  // here in any case.
  if (!manifest || !work.isFor(manifest.ownerId) || manifest.directFallbackPending)
    return undefined;
  if (manifest.discardPending) {
    // Stands outside the try, so a failing discard is thrown without being noted as an upload
    // failure.
    await discardSegmentedRecording(work.localId);
    return undefined;
  }
  try {
    if (await waitsForConsent(work, manifest)) return undefined;
    // With an asset or a known moment the service is not asked again. The comparison with
    // undefined lets a moment id of 0 count as well.
    const isUploaded = manifest.asset || manifest.attachedMomentId !== undefined;
    const current = isUploaded ? manifest : await advance(work, manifest);
    if (!current) return undefined;
    if (current.asset || isUploaded) return await attachUploadedRecording(work, current);
    await showState(current);
    if (current.phase === 'FINALIZING' || current.phase === 'SEALED')
      scheduleSegmentedSync(current);
    return undefined;
  } catch (failure) {
    // After a change of owner, or once this work is no longer current, the failure is dropped
    // without touching the manifest.
    if (failure instanceof RecordingOwnerChangedError || !work.isCurrent()) return undefined;
    // An abort says nothing about the upload, so it causes no retry and no FAILED, but the caller
    // still gets it.
    if (!isAbortError(failure)) await noteFailure(work.localId, failure);
    throw failure;
  }
}
