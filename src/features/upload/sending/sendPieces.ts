import { randomUuid } from '#base/random.ts';
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { isBeingCaptured, type Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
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

/** Returns the upload that this or another window has begun, or undefined if there is none. */
async function findUpload(
  work: RecordingWork,
  { recordingUploadId }: Copy,
): Promise<RecordingUpload | undefined> {
  if (!recordingUploadId) return undefined;
  work.hasServiceResponded = false;
  const upload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
  work.hasServiceResponded = true;
  return upload;
}

/** Marks all pieces as not uploaded, because the service has lost them or ended their upload. */
export async function markAsUnsent(work: RecordingWork): Promise<Copy> {
  const { localId } = work;
  await storedPieces.updateMultipartParts(localId, () => ({ phase: 'LOCAL_ONLY' }));
  for (const { id } of await storedPieces.getSegments(localId))
    await storedPieces.updateSegment(id, { phase: 'LOCAL_ONLY' });
  return work.update({ recordingUploadId: undefined, idempotencyKey: randomUuid() });
}

async function beginUpload(work: RecordingWork, copy: Copy): Promise<RecordingUpload> {
  // If there is an id, the service has lost that upload.
  const unsent = copy.recordingUploadId ? await markAsUnsent(work) : copy;
  const upload = await createRecordingUpload(unsent, work.signal);
  const { recordingUploadId } = upload;
  try {
    await work.update({ recordingUploadId });
  } catch (failure) {
    const latest = await recordings.get(work.localId);
    if (!latest || latest.discardPending)
      await abortRecordingUpload(recordingUploadId).catch(() => {});
    throw failure;
  }
  // After a lost response, the same key returns the earlier upload. If it is no longer open, load its current state.
  return upload.status === Status.OPEN
    ? upload
    : work.after(getRecordingUpload(recordingUploadId, work.signal));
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

/** Returns the changes to a copy after its upload. `response` is undefined if more pieces will follow. */
const sentChanges = (response?: { recordingUpload?: RecordingUpload }): Partial<Copy> =>
  response ? deliveredChanges(response.recordingUpload) : afterProgress;

async function sendSegments(work: RecordingWork, copy: Copy, upload: RecordingUpload) {
  await work.update(sentChanges(await uploadRecordingSegments(work, copy, upload)));
}

/** Uploads the remaining parts. If they are refused after the recording has ended, uploads its segments instead. */
async function sendParts(work: RecordingWork, copy: Copy, upload: RecordingUpload) {
  try {
    await work.update(sentChanges(await uploadRecordingMultipartParts(work, copy)));
  } catch (failure) {
    const latest = await work.after(recordings.get(work.localId));
    // Check the latest copy, because the recording may have ended during the upload of its parts.
    const hasSegments = latest && !isBeingCaptured(latest) && latest.expectedSegmentCount > 0;
    if (!isPermanentMultipartFailure(failure) || copy.multipartSource || !hasSegments)
      throw failure;
    await sendSegments(work, await work.update(inSegments), upload);
  }
}

/** Uploads the pieces recorded so far. Returns whether the next step can follow at once. */
export async function sendPieces(work: RecordingWork, copy: Copy): Promise<boolean> {
  const upload = (await findUpload(work, copy)) ?? (await beginUpload(work, copy));
  const current = (await work.after(recordings.get(work.localId))) ?? copy;
  switch (upload.status) {
    case Status.COMPLETED:
    case Status.FINALIZING:
    case Status.UNSPECIFIED:
      await work.update(deliveredChanges(upload));
      break;
    case Status.OPEN:
      if (current.uploadMode === 'MULTIPART') await sendParts(work, current, upload);
      else await sendSegments(work, current, upload);
      break;
    default:
      if (upload.status === Status.FAILED && (await beginAgainWithSegments(work, current)))
        return true;
      // The next attempt needs a new upload.
      await markAsUnsent(work);
      throw new RecordingUploadRefusal(
        upload.processingError?.message || 'Recording upload can no longer continue',
      );
  }
  const sent = await work.after(recordings.get(work.localId));
  return sent?.asset !== undefined;
}
