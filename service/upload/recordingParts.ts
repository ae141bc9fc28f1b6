/*
 * Lets a client upload one recording as numbered parts: it asks for the limits, gets a ticket for
 * each part, sends the part to the address in the ticket, and completes the upload. The parts
 * exist only as objects whose keys end in their number, so the list is read from the object store
 * and no separate record is kept here. Completing hands the keys and a `join` function to
 * `uploads.finish`, which the segment upload uses as well.
 */
import {
  CompleteRecordingMultipartUploadRequestSchema,
  CompleteRecordingMultipartUploadResponseSchema,
  ListRecordingMultipartPartsResponseSchema,
  RecordingMultipartPartTicketRequestSchema,
  RecordingMultipartPartTicketResponseSchema,
  RecordingMultipartUploadLimitsSchema,
} from '#schema/vorlane/recording/v1/multipart_upload_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { inDays } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import { piecesGrant, piecesOf, type Uploads } from './uploads.ts';

const megabyte = 1024 * 1024;

/** Handles the upload of a recording as one file that is cut into numbered parts. */
export function partCalls({ objects, addresses }: ServiceContext, uploads: Uploads): Route[] {
  const keyOf = ({ uid, params }: ApiRequest, partNumber: number) =>
    `${piecesOf(uid, params.id!)}part-${partNumber}`;

  function begin(call: ApiRequest) {
    uploads.getOpen(call);
    return reply(RecordingMultipartUploadLimitsSchema, {
      minimumPartSizeBytes: BigInt(megabyte),
      maximumPartSizeBytes: BigInt(100 * megabyte),
      maximumPartCount: 10_000,
      recommendedConcurrentPartUploads: 3,
      expiresAt: inDays(1),
    });
  }

  function list(call: ApiRequest) {
    uploads.getOpen(call);
    // The key for part 0 without its last character is the common prefix of the parts: `part-0`
    // becomes `part-`. The number is whatever follows the last hyphen, so hyphens earlier in the
    // key do no harm.
    const parts = objects.list(keyOf(call, 0).slice(0, -1)).map(({ key, size }) => ({
      partNumber: Number(key.split('-').at(-1)),
      sizeBytes: BigInt(size),
    }));
    return reply(ListRecordingMultipartPartsResponseSchema, { parts });
  }

  function issueTicket(call: ApiRequest) {
    const { partNumber, contentMd5 } = read(RecordingMultipartPartTicketRequestSchema, call);
    const { segmentMimeType } = uploads.getOpen(call);
    const key = keyOf(call, partNumber);
    const { url } = addresses.forWriting(call.headers.host!, key, piecesGrant(call));
    // The client has to send these headers with the part. The digest lets a damaged part be
    // refused on arrival, before it can get into the recording.
    const headers = { 'Content-Type': segmentMimeType, 'Content-MD5': contentMd5 };
    const ticket = { uploadUrl: url, method: 'PUT', headers };
    return reply(RecordingMultipartPartTicketResponseSchema, { ticket });
  }

  async function complete(call: ApiRequest) {
    const request = read(CompleteRecordingMultipartUploadRequestSchema, call);
    // The pieces keep the order in which the request names them, whatever the order of their
    // arrival.
    const pieces = request.parts.map(({ partNumber }) => keyOf(call, partNumber));
    const join = async (key: string, mimeType: string) => {
      const storedBytes = pieces.reduce((sum, piece) => sum + objects.find(piece)!.size, 0);
      // A size of 0 or none skips this check. Otherwise the sum must match exactly: parts of 6 and
      // 5 bytes need a `sizeBytes` of 11.
      if (request.sizeBytes && Number(request.sizeBytes) !== storedBytes) {
        throw new HttpError(
          409,
          'RECORDING_UPLOAD_CONFLICT',
          'The parts do not have the expected size',
        );
      }
      return objects.join(pieces, key, mimeType);
    };
    const recordingUpload = await uploads.finish(call, {
      pieces,
      durationMs: request.candidateRecordedDurationMs,
      join,
    });
    return reply(CompleteRecordingMultipartUploadResponseSchema, { recordingUpload });
  }

  return [
    ['POST', '/recording-uploads/{id}/multipart:initiate', 'user', begin],
    ['GET', '/recording-uploads/{id}/multipart/parts', 'user', list],
    ['POST', '/recording-uploads/{id}/multipart/parts:ticket', 'user', issueTicket],
    ['POST', '/recording-uploads/{id}/multipart:complete', 'user', complete],
  ];
}
