import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import {
  CompleteRecordingMultipartUploadRequestSchema,
  CompleteRecordingMultipartUploadResponseSchema,
  ListRecordingMultipartPartsResponseSchema,
  RecordingMultipartPartTicketRequestSchema,
  RecordingMultipartPartTicketResponseSchema,
  RecordingMultipartUploadLimitsSchema,
} from '#schema/vorlane/recording/v1/multipart_upload_pb.ts';
import {
  FinalizeRecordingUploadRequestSchema,
  FinalizeRecordingUploadResponseSchema,
  GetRecordingUploadSegmentResponseSchema,
  InitiateRecordingSegmentUploadRequestSchema,
  InitiateRecordingSegmentUploadResponseSchema,
  RecordingUploadFinalizationMode,
} from '#schema/vorlane/recording/v1/segment_upload_pb.ts';
import {
  CreateRecordingUploadRequestSchema,
  CreateRecordingUploadResponseSchema,
  GetRecordingUploadResponseSchema,
  type RecordingUpload,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { apiCall, snakeCaseBody, path } from '#transport/calls/apiCall.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { whileRetryable } from './retryable.ts';

/** Sends a request. After a temporary failure, the request is repeated. */
const patientCall = ((...call: Parameters<typeof apiCall>) =>
  whileRetryable(() => apiCall(...call), call[2]?.signal)) as typeof apiCall;

/** Throws if the response has no id, because the upload could not be continued. */
function requireUpload(upload: RecordingUpload | undefined): RecordingUpload {
  if (upload?.recordingUploadId) return upload;
  throw new Error('Recording upload response is incomplete');
}

export interface NewRecordingUpload {
  /** Managed recording to which the upload belongs. */
  recordingId?: string;
  idempotencyKey: string;
  filename: string;
  mimeType: string;
  /** ISO 8601. */
  startedAt: string;
}

/** Starts an upload in pieces. Repeated with the same key, this returns the same upload. */
export const createRecordingUpload = (fields: NewRecordingUpload, signal?: AbortSignal) =>
  patientCall('POST', '/recording-uploads', {
    body: snakeCaseBody(CreateRecordingUploadRequestSchema, {
      idempotency: { key: fields.idempotencyKey },
      filename: fields.filename,
      segmentMimeType: fields.mimeType,
      startedAt: timestampFromDate(new Date(fields.startedAt)),
      recording: fields.recordingId ? { recordingId: fields.recordingId } : undefined,
    }),
    signal,
    reply: CreateRecordingUploadResponseSchema,
    read: ({ recordingUpload }) => requireUpload(recordingUpload),
  });

export const getRecordingUpload = (uploadId: string, signal?: AbortSignal) =>
  patientCall('GET', path`/recording-uploads/${uploadId}`, {
    signal,
    reply: GetRecordingUploadResponseSchema,
    read: ({ recordingUpload }) => requireUpload(recordingUpload),
  });

/** Returns the upload, or undefined if there is no id or the service doesn't know the upload any more. */
export async function findRecordingUpload(
  uploadId: string | undefined,
  signal?: AbortSignal,
): Promise<RecordingUpload | undefined> {
  if (!uploadId) return undefined;
  try {
    return await getRecordingUpload(uploadId, signal);
  } catch (failure) {
    if (errorCode(failure) !== 'RECORDING_UPLOAD_NOT_FOUND') throw failure;
    return undefined;
  }
}

export const abortRecordingUpload = (uploadId: string, signal?: AbortSignal): Promise<void> =>
  patientCall('POST', path`/recording-uploads/${uploadId}:abort`, { body: {}, signal });

/** Starts the upload of parts, and returns the limits for their size and number. The request may be repeated. */
export const getRecordingMultipartLimits = (uploadId: string, signal?: AbortSignal) =>
  patientCall('POST', path`/recording-uploads/${uploadId}/multipart:initiate`, {
    body: {},
    signal,
    reply: RecordingMultipartUploadLimitsSchema,
  });

/** Returns the parts that the object store has received. */
export const listRecordingMultipartParts = (uploadId: string, signal?: AbortSignal) =>
  patientCall('GET', path`/recording-uploads/${uploadId}/multipart/parts`, {
    signal,
    reply: ListRecordingMultipartPartsResponseSchema,
    read: ({ parts }) => parts,
  });

interface SentPart {
  partNumber: number;
  sizeBytes: number;
}

export const requestRecordingMultipartPartTicket = (
  recordingUploadId: string,
  part: SentPart & { contentMd5: string },
  signal?: AbortSignal,
) =>
  patientCall('POST', path`/recording-uploads/${recordingUploadId}/multipart/parts:ticket`, {
    body: snakeCaseBody(RecordingMultipartPartTicketRequestSchema, {
      recordingUploadId,
      partNumber: part.partNumber,
      sizeBytes: BigInt(part.sizeBytes),
      contentMd5: part.contentMd5,
    }),
    signal,
    reply: RecordingMultipartPartTicketResponseSchema,
    read: ({ ticket }) => ticket,
  });

/** Makes the service join the uploaded parts into one file. */
export const completeRecordingMultipartUpload = (
  recordingUploadId: string,
  parts: SentPart[],
  durationMs: number,
  signal?: AbortSignal,
) =>
  patientCall('POST', path`/recording-uploads/${recordingUploadId}/multipart:complete`, {
    body: snakeCaseBody(CompleteRecordingMultipartUploadRequestSchema, {
      recordingUploadId,
      parts: parts.map(({ partNumber, sizeBytes }) => ({
        partNumber,
        sizeBytes: BigInt(sizeBytes),
      })),
      sizeBytes: BigInt(parts.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)),
      candidateRecordedDurationMs: BigInt(durationMs),
    }),
    timeoutMs: 9 * 60_000,
    signal,
    reply: CompleteRecordingMultipartUploadResponseSchema,
    read: ({ recordingUpload }) => recordingUpload,
  });

export interface NewRecordingSegment {
  sequence: number;
  startOffsetMs: number;
  candidateDurationMs: number;
  blob: Blob;
  /** In lower-case hexadecimal digits. */
  sha256: string;
  captureSegmentId?: string;
  /** A decimal number. */
  captureSegmentOffsetMs?: string;
}

/** Returns where to upload a segment, unless the service already has it. */
export const initiateRecordingSegmentUpload = (
  recordingUploadId: string,
  segment: NewRecordingSegment,
  signal?: AbortSignal,
) =>
  patientCall('POST', path`/recording-uploads/${recordingUploadId}/segments:initiate`, {
    body: snakeCaseBody(InitiateRecordingSegmentUploadRequestSchema, {
      recordingUploadId,
      sequence: segment.sequence,
      // In live audio, `captureSegmentOffsetMs` gives the position of the segment instead.
      startOffsetMs: BigInt(segment.captureSegmentId ? 0 : segment.startOffsetMs),
      candidateDurationMs: BigInt(segment.candidateDurationMs),
      sizeBytes: BigInt(segment.blob.size),
      sha256: segment.sha256,
      captureSegmentId: segment.captureSegmentId,
      captureSegmentOffsetMs:
        segment.captureSegmentOffsetMs === undefined
          ? undefined
          : BigInt(segment.captureSegmentOffsetMs),
    }),
    signal,
    reply: InitiateRecordingSegmentUploadResponseSchema,
  });

export const getRecordingUploadSegment = (
  uploadId: string,
  sequence: number,
  signal?: AbortSignal,
) =>
  patientCall('GET', path`/recording-uploads/${uploadId}/segments/${sequence}`, {
    signal,
    reply: GetRecordingUploadSegmentResponseSchema,
    read: ({ segment }) => segment,
  });

/** Makes the service join the uploaded segments into one recording. */
export const finalizeRecordingUpload = (
  recordingUploadId: string,
  expectedSegmentCount: number,
  durationMs: number,
  signal?: AbortSignal,
) =>
  patientCall('POST', path`/recording-uploads/${recordingUploadId}:finalize`, {
    body: snakeCaseBody(FinalizeRecordingUploadRequestSchema, {
      recordingUploadId,
      expectedSegmentCount,
      candidateRecordedDurationMs: BigInt(durationMs),
      mode: RecordingUploadFinalizationMode.COMPLETE,
    }),
    timeoutMs: 9 * 60_000,
    signal,
    reply: FinalizeRecordingUploadResponseSchema,
    read: ({ recordingUpload }) => recordingUpload,
  });
