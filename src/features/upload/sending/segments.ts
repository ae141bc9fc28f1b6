/*
 * Sends the stored segments of a recording to the service one after another and finalizes the
 * upload once the expected number is available. A segment normally goes from LOCAL_ONLY through
 * POST_IN_FLIGHT and CONFIRM_PENDING to AVAILABLE, and each step is stored, so a later pass can
 * resume where an earlier one stopped. Only an answer from the service makes a segment AVAILABLE;
 * a completed post alone doesn't.
 */
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { RecordingUploadSegmentStatus as Status } from '#schema/vorlane/recording/v1/segment_upload_pb.ts';
import type { RecordingUpload } from '#schema/vorlane/recording/v1/upload_pb.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { isBeingCaptured, type Copy } from '../copies/copy.ts';
import { showProgress } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import type { SegmentedRecordingSegment } from '../copies/pieces.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { afterProgress } from '../copies/retries.ts';
import {
  finalizeRecordingUpload,
  getRecordingUploadSegment,
  initiateRecordingSegmentUpload,
} from '../service/calls.ts';
import { RecordingUploadRefusal } from '../service/retryable.ts';
import { postRecordingSegment, segmentFilename } from '../service/transfers.ts';
import type { RecordingWork } from './recordingWork.ts';

type Changes = Partial<SegmentedRecordingSegment>;

const isAvailable = ({ phase }: SegmentedRecordingSegment) => phase === 'AVAILABLE';
/**
 * Prefers the duration reported by the service to the candidate one: a start of 10,000 with a
 * candidate of 5,000 and a reported 4,900 ends at 14,900.
 */
const endOf = (segment: SegmentedRecordingSegment) =>
  segment.startOffsetMs + (segment.durationMs ?? segment.candidateDurationMs);

/**
 * Stores the changes first and then returns a new object. The segment passed in keeps its old
 * state, so callers must go on with the result.
 */
async function change(
  work: RecordingWork,
  segment: SegmentedRecordingSegment,
  changes: Changes,
): Promise<SegmentedRecordingSegment> {
  await work.after(storedPieces.updateSegment(segment.id, changes));
  return { ...segment, ...changes };
}

/** Asks the service whether it has received a segment, and stores the answer. */
async function confirm(
  work: RecordingWork,
  uploadId: string,
  segment: SegmentedRecordingSegment,
): Promise<SegmentedRecordingSegment> {
  try {
    const answer = await work.after(
      getRecordingUploadSegment(uploadId, segment.sequence, work.signal),
    );
    // Any other status leaves the phase as it was, and the caller decides what that means.
    if (answer?.status !== Status.AVAILABLE) return segment;
    // A missing or zero duration becomes undefined, so `endOf` falls back to the candidate
    // duration.
    const durationMs = Number(answer.durationMs) || undefined;
    return await change(work, segment, { phase: 'AVAILABLE', durationMs });
  } catch (failure) {
    // If the service doesn't know the segment, it has to be sent again. Other failures say nothing
    // about the segment, so its phase stays.
    if (!isNotFoundError(failure)) throw failure;
    return change(work, segment, { phase: 'LOCAL_ONLY' });
  }
}

/** Uploads a segment unless the service already has it, and returns its new state. */
export async function uploadRecordingSegment(
  work: RecordingWork,
  { recordingUploadId, filename }: Copy,
  waiting: SegmentedRecordingSegment,
): Promise<SegmentedRecordingSegment> {
  let segment = waiting;
  if (isAvailable(segment) || segment.phase === 'FAILED' || !recordingUploadId) return segment;
  // Another phase here means that an earlier attempt may have reached the service. Asking first
  // avoids sending the blob twice.
  if (segment.phase !== 'LOCAL_ONLY') segment = await confirm(work, recordingUploadId, segment);
  if (isAvailable(segment)) return segment;

  const begun = await work.after(
    initiateRecordingSegmentUpload(recordingUploadId, segment, work.signal),
  );
  if (begun.segment?.status === Status.AVAILABLE || begun.outcome.case === 'alreadyAvailable') {
    const durationMs = Number(begun.segment?.durationMs) || undefined;
    return change(work, segment, { phase: 'AVAILABLE', durationMs });
  }
  if (begun.outcome.case !== 'ticket') throw new Error('Recording segment ticket is missing');
  // Stored before the request starts. If the attempt is cut off, the next one asks the service
  // first.
  segment = await change(work, segment, { phase: 'POST_IN_FLIGHT' });
  const name = segmentFilename(filename, segment.sequence);
  try {
    await work.after(postRecordingSegment(begun.outcome.value, segment.blob, name, work.signal));
  } catch (failure) {
    // The object store already has a file with this name, probably from a request whose response was lost. Ask the
    // service.
    if (!(failure instanceof ObjectStoreError) || failure.status !== 409) throw failure;
  }
  segment = await change(work, segment, { phase: 'CONFIRM_PENDING' });
  segment = await confirm(work, recordingUploadId, segment);
  // A segment that the service doesn't know is LOCAL_ONLY by now and is returned without an error.
  // The check before finalizing catches it.
  if (segment.phase === 'CONFIRM_PENDING') throw new Error('Recording segment was not confirmed');
  return segment;
}

function reportProgress({ localId }: Copy, segments: SegmentedRecordingSegment[]): void {
  const sizeOf = (some: SegmentedRecordingSegment[]) =>
    some.reduce((sum, { blob }) => sum + blob.size, 0);
  // Weighted by bytes: with blobs of 300 and 100 bytes and only the first available, this is 0.75.
  // The minimum of 1 avoids dividing zero by zero.
  const fraction = sizeOf(segments.filter(isAvailable)) / Math.max(1, sizeOf(segments));
  showProgress(localId, fraction);
}

/** Marks the uploaded segments for another check if the service has fewer of them than this device. */
async function recheckAvailable(
  work: RecordingWork,
  segments: SegmentedRecordingSegment[],
  { availableSegmentCount }: RecordingUpload,
): Promise<SegmentedRecordingSegment[]> {
  // A count of zero doesn't raise doubt. With 5 available here and 3 there, all 5 are checked,
  // because the count doesn't tell which are missing.
  const isDoubtful =
    availableSegmentCount > 0 && segments.filter(isAvailable).length > availableSegmentCount;
  if (!isDoubtful) return segments;
  return Promise.all(
    segments.map((segment) =>
      isAvailable(segment)
        ? change(work, segment, { phase: 'CONFIRM_PENDING', durationMs: undefined })
        : segment,
    ),
  );
}

/**
 * Uploads the segments in their order. Returns the service's response after the last segment of a finished recording,
 * or undefined if more segments will follow.
 */
export async function uploadRecordingSegments(
  work: RecordingWork,
  copy: Copy,
  upload: RecordingUpload,
): Promise<{ recordingUpload?: RecordingUpload } | undefined> {
  const stored = await work.after(storedPieces.getSegments(work.localId));
  const segments = await recheckAvailable(work, stored, upload);
  reportProgress(copy, segments);
  let end = 0;
  for (const [index, segment] of segments.entries()) {
    // Two segments overlap a little, because the next encoder starts before the previous one stops. Move the start of
    // the later segment.
    const isEarly =
      !segment.captureSegmentId && segment.phase === 'LOCAL_ONLY' && segment.startOffsetMs < end;
    // If the previous segment ends at 10,000 and this one starts at 9,800, it moves to 10,000.
    // This must precede the upload, which passes the segment to the service.
    const placed = isEarly ? await change(work, segment, { startOffsetMs: end }) : segment;
    segments[index] = await uploadRecordingSegment(work, copy, placed);
    // Skipped for segments that were available before this pass, since they are no new progress.
    if (!isAvailable(placed) && isAvailable(segments[index])) await work.update(afterProgress);
    // Uses the state after the upload, which may hold the service's duration. The maximum keeps a
    // short segment inside an earlier one from moving the end back.
    end = Math.max(end, endOf(segments[index]));
    reportProgress(copy, segments);
  }

  // Read again because the recording may have changed during the uploads.
  const current = await work.after(recordings.get(work.localId));
  if (!current) throw new RecordingOwnerChangedError('The recording is gone');
  const count = current.expectedSegmentCount;
  if (isBeingCaptured(current) || count === 0) return undefined;
  // Starts over only if the store holds more segments than this pass read. A segment that failed
  // or is missing therefore ends in the refusal, not in an endless loop.
  if (segments.length !== count || !segments.every(isAvailable)) {
    const { length } = await work.after(storedPieces.getSegments(work.localId));
    // More segments were recorded during the upload.
    if (length > segments.length) return uploadRecordingSegments(work, current, upload);
    throw new RecordingUploadRefusal('Recording segments are incomplete');
  }
  // The recording lasts at least until its last segment ends: 60,000 stored and an end of 60,400
  // give 60,400.
  const { durationMs } = await work.update((latest) => ({
    durationMs: Math.max(latest.durationMs, end),
  }));
  const recordingUpload = await work.after(
    finalizeRecordingUpload(upload.recordingUploadId, count, Math.round(durationMs), work.signal),
  );
  return { recordingUpload };
}
