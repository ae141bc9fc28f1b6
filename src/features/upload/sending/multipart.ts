/*
 * Sends the stored parts of a recording to an object store and asks the service to join them once
 * the recording is sealed. A run reads the service's limits, settles parts that an earlier run
 * left in flight, and sends the rest a few at a time. It then reads the parts again, because their
 * stored phases decide whether the upload can be completed. Those phases also let a later run
 * resume without sending uploaded parts again.
 */
import { limitConcurrency } from '#base/limitConcurrency.ts';
import type { RecordingMultipartUploadLimits } from '#schema/vorlane/recording/v1/multipart_upload_pb.ts';
import type { RecordingUpload } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Copy } from '../copies/copy.ts';
import { showProgress } from '../copies/copyCache.ts';
import type { SegmentedRecordingPart } from '../copies/pieces.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { afterProgress } from '../copies/retries.ts';
import {
  completeRecordingMultipartUpload,
  getRecordingMultipartLimits,
  listRecordingMultipartParts,
} from '../service/calls.ts';
import { isFatalForUpload, RecordingUploadRefusal } from '../service/retryable.ts';
import { uploadRecordingMultipartPart } from './multipartPart.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Whether the recording can never be uploaded in parts. */
export const isPermanentMultipartFailure = (failure: unknown): boolean =>
  failure instanceof RecordingUploadRefusal || isFatalForUpload(failure);

/**
 * A recommendation of 0 or less counts as none and gives 3. Others are capped at 4, so 2 stays 2
 * and 16 becomes 4.
 */
export const recordingMultipartUploadConcurrency = (recommended: number): number =>
  recommended > 0 ? Math.min(4, recommended) : 3;

async function readLimits(uploadId: string, signal: AbortSignal) {
  const limits = await getRecordingMultipartLimits(uploadId, signal);
  const {
    minimumPartSizeBytes: smallest,
    maximumPartSizeBytes: largest,
    maximumPartCount,
  } = limits;
  // Part sizes and counts are compared with these limits later, so contradictory ones end the run
  // before a part is sent.
  if (smallest <= 0 || largest < smallest || maximumPartCount <= 0)
    throw new RecordingUploadRefusal('Recording multipart limits are invalid');
  return limits;
}

/** Checks which of the interrupted parts have reached the object store, and updates their phase. */
async function checkInterruptedParts(
  work: RecordingWork,
  uploadId: string,
  parts: SegmentedRecordingPart[],
  isCopyDurable: boolean,
): Promise<SegmentedRecordingPart[]> {
  // Without a part in flight, the stored phases already tell what to send, which saves the
  // request.
  if (!parts.some(({ phase }) => phase === 'PUT_IN_FLIGHT')) return parts;
  const listed = await work.after(listRecordingMultipartParts(uploadId, work.signal));
  const sizes = new Map(listed.map((part) => [part.partNumber, Number(part.sizeBytes)]));
  const isOurs = ([partNumber, size]: [number, number]) =>
    parts.some((part) => part.partNumber === partNumber && part.sizeBytes === size);
  // A listed part with an unknown number or another size can't belong to this recording, so the
  // run stops before changing a phase. An empty list passes.
  if (![...sizes].every(isOurs))
    throw new RecordingUploadRefusal('OSS recording multipart parts do not match local data');
  await storedPieces.updateMultipartParts(work.localId, ({ phase, partNumber, blob }) => {
    if (phase !== 'PUT_IN_FLIGHT') return undefined;
    // A part that isn't listed is sent again. A listed one counts as uploaded, and its blob is
    // dropped if the copy is durable.
    if (!sizes.has(partNumber)) return { phase: 'LOCAL_ONLY' };
    return { phase: 'UPLOADED', blob: isCopyDurable ? undefined : blob };
  });
  // The new phases went to the database, while `parts` still holds the old ones.
  return work.after(storedPieces.getMultipartParts(work.localId));
}

/**
 * Progress moves by whole parts: with 8 of 20 MiB uploaded, the fraction is 0.4.
 */
function reportProgress(copy: Copy, parts: Iterable<SegmentedRecordingPart>): void {
  let uploadedBytes = 0;
  for (const { phase, sizeBytes } of parts) if (phase === 'UPLOADED') uploadedBytes += sizeBytes;
  // During the recording, the total size is still 0, so any uploaded part counts as 100 %.
  showProgress(copy.localId, uploadedBytes / Math.max(1, copy.multipartSizeBytes));
}

const isUploaded = ({ phase }: SegmentedRecordingPart): boolean => phase === 'UPLOADED';

/** Uploads the remaining parts. Returns the last temporary failure, if there was one. */
async function sendParts(
  work: RecordingWork,
  copy: Copy,
  parts: SegmentedRecordingPart[],
  limits: RecordingMultipartUploadLimits,
): Promise<unknown> {
  const unsentParts = parts.filter((part) => !isUploaded(part));
  if (unsentParts.length === 0) return undefined;
  // Holds the uploaded parts as well as the unsent ones, so that a resumed upload doesn't report
  // its progress from 0.
  const current = new Map(parts.map((part) => [part.partNumber, part]));
  reportProgress(copy, current.values());
  const inTurn = limitConcurrency(
    recordingMultipartUploadConcurrency(limits.recommendedConcurrentPartUploads),
  );
  let permanentFailure: unknown;
  let temporaryFailure: unknown;
  // Catches its own failures, so `Promise.all` below waits for the running parts instead of
  // rejecting at the first failure. After a permanent failure, parts still in the queue return
  // without being sent.
  const send = async (part: SegmentedRecordingPart) => {
    if (permanentFailure) return;
    try {
      const largest = Number(limits.maximumPartSizeBytes);
      const sent = await uploadRecordingMultipartPart(work, copy, part, largest);
      current.set(part.partNumber, sent);
      reportProgress(copy, current.values());
    } catch (failure) {
      // Once the work isn't current, further parts are pointless, so any failure then ends the
      // run. The first permanent failure is kept, but the latest temporary one.
      if (!work.isCurrent() || isPermanentMultipartFailure(failure)) permanentFailure ??= failure;
      else temporaryFailure = failure;
    }
  };
  await Promise.all(unsentParts.map((part) => inTurn(() => send(part))));
  if (permanentFailure) throw permanentFailure;
  return temporaryFailure;
}

function checkWholeFile(
  copy: Copy,
  parts: SegmentedRecordingPart[],
  limits: RecordingMultipartUploadLimits,
): void {
  if (parts.length !== copy.multipartPartCount || parts.length > limits.maximumPartCount)
    throw new RecordingUploadRefusal('Recording multipart parts are incomplete');
  // The last part may be smaller than the minimum. With a minimum of 5 MiB, parts of 8, 8 and 4
  // MiB pass, but 8, 4 and 8 don't.
  if (parts.slice(0, -1).some((part) => part.sizeBytes < limits.minimumPartSizeBytes))
    throw new RecordingUploadRefusal('Recording multipart part is smaller than the server limit');
  const size = parts.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);
  if (size === 0 || size !== copy.multipartSizeBytes)
    throw new RecordingUploadRefusal('Recording multipart size is inconsistent');
}

/**
 * Uploads the encoder's file in parts. Returns the service's response after the last part, or undefined if more parts
 * will follow.
 */
export async function uploadRecordingMultipartParts(
  work: RecordingWork,
  copy: Copy,
): Promise<{ recordingUpload?: RecordingUpload } | undefined> {
  const uploadId = copy.recordingUploadId!;
  const limits = await work.after(readLimits(uploadId, work.signal));
  const stored = await work.after(storedPieces.getMultipartParts(work.localId));
  const checked = await checkInterruptedParts(work, uploadId, stored, copy.localBackupDurable);
  const failure = await sendParts(work, copy, checked, limits);

  const parts = await work.after(storedPieces.getMultipartParts(work.localId));
  // Compares with the phases from before the check, so interrupted parts that turned out to have
  // arrived count as progress, too. This comes before the throw below, so that a temporary failure
  // doesn't hide the progress.
  if (parts.filter(isUploaded).length > stored.filter(isUploaded).length)
    await work.update(afterProgress);
  // The object store may have refused a part that was damaged during the upload, so another attempt can succeed.
  if (failure) throw Object.assign(failure, { retryable: true });
  // A part stored while this run was sending is in the new list but not uploaded, so it leaves the
  // upload open for another run.
  if (!parts.every(isUploaded) || !copy.multipartSealed) return undefined;
  checkWholeFile(copy, parts, limits);
  const sent = parts.map(({ partNumber, sizeBytes }) => ({ partNumber, sizeBytes }));
  const recordingUpload = await work.after(
    completeRecordingMultipartUpload(uploadId, sent, copy.durationMs, work.signal),
  );
  return { recordingUpload };
}
