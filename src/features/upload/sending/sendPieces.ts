import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { randomUuid } from '#base/random.ts';
import { recordings } from '../copies/copyStore.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { isBeingCaptured, type Copy } from '../copies/copy.ts';
import { afterProgress } from '../copies/retries.ts';
import { inSegments } from '../copies/uploadStrategy.ts';
import {
  abortRecordingUpload,
  createRecordingUpload,
  findRecordingUpload,
  getRecordingUpload,
} from '../service/calls.ts';
import { RecordingUploadRefusal } from '../service/retryable.ts';
import { isPermanentMultipartFailure, uploadRecordingMultipartParts } from './multipart.ts';
import type { RecordingWork } from './recordingWork.ts';
import { uploadRecordingSegments } from './segments.ts';
import { deliveredChanges } from './uploadState.ts';

async function beginUpload(work: RecordingWork, copy: Copy) {
  const upload = await createRecordingUpload(copy, work.signal);
  const { recordingUploadId } = upload;
  try {
    await work.update({ recordingUploadId });
  } catch (failure) {
    const latest = await recordings.get(work.localId);
    if (!latest || latest.discardPending)
      await abortRecordingUpload(recordingUploadId).catch(() => {});
    throw failure;
  }
  return upload.status === Status.OPEN
    ? upload
    : work.after(getRecordingUpload(recordingUploadId, work.signal));
}

/** Marks all pieces as not uploaded, because the service has lost or ended their upload. */
async function startOver(work: RecordingWork): Promise<Copy> {
  const { localId } = work;
  await storedPieces.updateMultipartParts(localId, () => ({ phase: 'LOCAL_ONLY' }));
  for (const { id } of await storedPieces.getSegments(localId))
    await storedPieces.updateSegment(id, { phase: 'LOCAL_ONLY' });
  return work.update({ recordingUploadId: undefined, idempotencyKey: randomUuid() });
}

/** Switches to the segments if the service couldn't join the parts. Returns false if the segments aren't complete. */
async function beginAgainWithSegments(work: RecordingWork, copy: Copy): Promise<boolean> {
  const { uploadMode, multipartSealed, multipartSource, expectedSegmentCount: count } = copy;
  if (uploadMode !== 'MULTIPART' || !multipartSealed || multipartSource || count === 0)
    return false;
  const segments = await work.after(storedPieces.getSegments(work.localId));
  const isWhole =
    segments.length === count &&
    segments.every(({ sequence, blob }, index) => sequence === index + 1 && blob.size > 0);
  if (!isWhole) return false;
  for (const { id } of segments)
    await work.after(storedPieces.updateSegment(id, { phase: 'LOCAL_ONLY' }));
  await work.update({
    ...inSegments,
    recordingUploadId: undefined,
    idempotencyKey: randomUuid(),
    phase: 'SEALED',
    error: undefined,
  });
  return true;
}

/** Uploads the remaining pieces of an open upload. */
async function sendRest(work: RecordingWork, copy: Copy, upload: RecordingUpload): Promise<void> {
  let current = copy;
  if (current.uploadMode === 'MULTIPART') {
    try {
      const outcome = await uploadRecordingMultipartParts(work, current);
      await work.update(outcome ? deliveredChanges(outcome.recordingUpload) : afterProgress);
      return;
    } catch (failure) {
      const latest = await work.after(recordings.get(work.localId));
      // Check the latest copy, because the recording may have ended during the upload of its parts.
      const hasSegments = latest && !isBeingCaptured(latest) && latest.expectedSegmentCount > 0;
      if (!isPermanentMultipartFailure(failure) || current.multipartSource || !hasSegments)
        throw failure;
      current = await work.update(inSegments);
    }
  }
  const answer = await uploadRecordingSegments(work, current, upload);
  await work.update(answer ? deliveredChanges(answer.recordingUpload) : afterProgress);
}

/** Uploads the pieces recorded so far. Returns whether the next step can follow at once. */
export async function sendPieces(work: RecordingWork, copy: Copy): Promise<boolean> {
  const { recordingUploadId } = copy;
  if (recordingUploadId) work.isAnswered = false;
  const existingUpload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
  if (recordingUploadId) work.isAnswered = true;
  const upload =
    existingUpload ?? (await beginUpload(work, recordingUploadId ? await startOver(work) : copy));
  const current = (await work.after(recordings.get(work.localId))) ?? copy;
  switch (upload.status) {
    case Status.COMPLETED:
    case Status.FINALIZING:
    case Status.UNSPECIFIED:
      await work.update(deliveredChanges(upload));
      break;
    case Status.OPEN:
      await sendRest(work, current, upload);
      break;
    default:
      if (upload.status === Status.FAILED && (await beginAgainWithSegments(work, current)))
        return true;
      // The next attempt needs a new upload.
      await startOver(work);
      throw new RecordingUploadRefusal(
        upload.processingError?.message || 'Recording upload can no longer continue',
      );
  }
  const sent = await work.after(recordings.get(work.localId));
  return sent?.asset !== undefined;
}
