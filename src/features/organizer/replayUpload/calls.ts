/*
 * Holds the calls that take a replay video from its announcement to its completion or abort. An
 * upload is initiated first, and the id in the answer addresses all later calls. Each part then
 * gets its own ticket, and the list of stored parts is what completion sends back. Request bodies
 * are built from the protobuf schemas, whose 64-bit fields need BigInt values. api.ts loads this
 * module on demand.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { ConferenceReplayMediaKind } from '#schema/vorlane/conference/v1/replay_pb.ts';
import {
  AbortConferenceReplayUploadRequestSchema,
  CompleteConferenceReplayUploadRequestSchema,
  CompleteConferenceReplayUploadResponseSchema,
  type ConferenceReplayMultipartPart,
  GetConferenceReplayUploadResponseSchema,
  InitiateConferenceReplayUploadPartRequestSchema,
  InitiateConferenceReplayUploadPartResponseSchema,
  InitiateConferenceReplayUploadRequestSchema,
  InitiateConferenceReplayUploadResponseSchema,
  ListConferenceReplayUploadedPartsResponseSchema,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { apiCall, snakeCaseBody, path } from '#transport/calls/apiCall.ts';

/**
 * The address of one upload. Actions on it are appended after a colon, as in ':complete' and
 * ':abort'.
 */
const uploadPath = (uploadId: string) => path`/organizer/conference-replay-uploads/${uploadId}`;

/**
 * The three ids must be whole numbers, because BigInt throws a RangeError for a fraction.
 */
export interface NewReplayUpload {
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
  /**
   * nameReplay passes the id that the device gave the replay, so a repeated attempt carries the
   * same key.
   */
  idempotencyKey: string;
  filename: string;
  mimeType: string;
  /**
   * Milliseconds since the Unix epoch. The request carries them as a protobuf timestamp, so 1500
   * becomes 1 second and 500,000,000 nanoseconds.
   */
  startedAtMs: number;
}

/** Creates the upload of a video that is sent in parts. The same key returns the same upload. */
export const initiateReplayUpload = (upload: NewReplayUpload) => {
  const { conferenceId, sessionId, broadcastId, filename, mimeType } = upload;
  // The whole response is returned, because nameReplay needs the recommended part size as well as
  // the upload.
  return apiCall(
    'POST',
    path`/organizer/conferences/${conferenceId}/sessions/${sessionId}/broadcasts/${broadcastId}/replay-uploads:initiate`,
    {
      body: snakeCaseBody(InitiateConferenceReplayUploadRequestSchema, {
        conferenceId: BigInt(conferenceId),
        sessionId: BigInt(sessionId),
        broadcastId: BigInt(broadcastId),
        idempotency: { key: upload.idempotencyKey },
        kind: ConferenceReplayMediaKind.VIDEO,
        filename,
        mimeType,
        startedAt: timestampFromMs(upload.startedAtMs),
      }),
      reply: InitiateConferenceReplayUploadResponseSchema,
    },
  );
};

/** Returns the URL and the headers for the upload of a part. */
export const initiateReplayUploadPart = (
  replayUploadId: string,
  part: Omit<
    MessageInitShape<typeof InitiateConferenceReplayUploadPartRequestSchema>,
    '$typeName' | 'replayUploadId'
  > & { partNumber: number },
) =>
  apiCall('POST', `${uploadPath(replayUploadId)}/parts/${part.partNumber}:initiate`, {
    body: snakeCaseBody(InitiateConferenceReplayUploadPartRequestSchema, {
      replayUploadId,
      ...part,
    }),
    reply: InitiateConferenceReplayUploadPartResponseSchema,
    read: ({ ticket }) => ticket,
  });

/** Returns the parts that have reached the object store. */
export const listReplayUploadParts = (replayUploadId: string) =>
  apiCall('GET', `${uploadPath(replayUploadId)}/parts`, {
    reply: ListConferenceReplayUploadedPartsResponseSchema,
    read: ({ parts }) => parts,
  });

/**
 * Expects the parts in order, numbered from 1 without gaps, which completeConferenceReplayUpload
 * checks beforehand. The total size is summed from them: 8,388,608 and 1,000,000 bytes give
 * 9,388,608. The duration must be a whole number for BigInt, and the caller raises it to at least
 * 1.
 */
export const completeReplayUpload = (
  replayUploadId: string,
  parts: ConferenceReplayMultipartPart[],
  durationMs: number,
) =>
  apiCall('POST', `${uploadPath(replayUploadId)}:complete`, {
    body: snakeCaseBody(CompleteConferenceReplayUploadRequestSchema, {
      replayUploadId,
      parts,
      sizeBytes: BigInt(parts.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)),
      candidateDurationMs: BigInt(durationMs),
    }),
    // The service joins the parts before it responds.
    timeoutMs: 90_000,
    reply: CompleteConferenceReplayUploadResponseSchema,
  });

export const getReplayUpload = (replayUploadId: string) =>
  apiCall('GET', uploadPath(replayUploadId), {
    reply: GetConferenceReplayUploadResponseSchema,
    // A message field may be unset in protobuf, so the result can be undefined.
    read: ({ replayUpload }) => replayUpload,
  });

/**
 * Names no reply schema, so callers get no upload record back from it.
 */
export const abortReplayUpload = (replayUploadId: string) =>
  apiCall('POST', `${uploadPath(replayUploadId)}:abort`, {
    body: snakeCaseBody(AbortConferenceReplayUploadRequestSchema, { replayUploadId }),
  });
