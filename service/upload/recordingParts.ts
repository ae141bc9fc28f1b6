import {
  CompleteRecordingMultipartUploadRequestSchema,
  CompleteRecordingMultipartUploadResponseSchema,
  ListRecordingMultipartPartsResponseSchema,
  RecordingMultipartPartTicketRequestSchema,
  RecordingMultipartPartTicketResponseSchema,
  RecordingMultipartUploadLimitsSchema,
} from '#schema/vorlane/recording/v1/multipart_upload_pb.ts';
import { inDays } from '../ground/days.ts';
import type { Asked, Call, Ground } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { piecesOf, type Uploads } from './uploads.ts';

const megabyte = 1024 * 1024;

/** A recording that arrives as one file in numbered parts. */
export function partCalls({ objects }: Ground, uploads: Uploads): Call[] {
  const keyOf = ({ uid, params }: Asked, partNumber: number) =>
    `${piecesOf(uid, params.id!)}part-${partNumber}`;

  function begin(asked: Asked) {
    uploads.getOpen(asked);
    return reply(RecordingMultipartUploadLimitsSchema, {
      minimumPartSizeBytes: BigInt(megabyte),
      maximumPartSizeBytes: BigInt(100 * megabyte),
      maximumPartCount: 10_000,
      recommendedConcurrentPartUploads: 3,
      expiresAt: inDays(1),
    });
  }

  function list(asked: Asked) {
    uploads.getOpen(asked);
    const parts = objects.list(keyOf(asked, 0).slice(0, -1)).map(({ key, size }) => ({
      partNumber: Number(key.split('-').at(-1)),
      sizeBytes: BigInt(size),
    }));
    return reply(ListRecordingMultipartPartsResponseSchema, { parts });
  }

  function issueTicket(asked: Asked) {
    const { partNumber, contentMd5 } = read(RecordingMultipartPartTicketRequestSchema, asked);
    const { segmentMimeType } = uploads.getOpen(asked);
    const { url } = objects.address(asked.headers.host!, keyOf(asked, partNumber), 'PUT');
    const headers = { 'Content-Type': segmentMimeType, 'Content-MD5': contentMd5 };
    const ticket = { uploadUrl: url, method: 'PUT', headers };
    return reply(RecordingMultipartPartTicketResponseSchema, { ticket });
  }

  async function complete(asked: Asked) {
    const request = read(CompleteRecordingMultipartUploadRequestSchema, asked);
    const pieces = request.parts.map(({ partNumber }) => keyOf(asked, partNumber));
    const duration = request.candidateRecordedDurationMs;
    const join = async (key: string, mimeType: string) => {
      const stored = pieces.reduce((sum, piece) => sum + objects.find(piece)!.size, 0);
      if (request.sizeBytes && Number(request.sizeBytes) !== stored) {
        throw new Refusal(
          409,
          'RECORDING_UPLOAD_CONFLICT',
          'The parts are not as long as they were',
        );
      }
      return objects.join(pieces, key, mimeType);
    };
    const recordingUpload = await uploads.finish(asked, pieces, duration, join);
    return reply(CompleteRecordingMultipartUploadResponseSchema, { recordingUpload });
  }

  return [
    ['POST', '/recording-uploads/{id}/multipart:initiate', 'user', begin],
    ['GET', '/recording-uploads/{id}/multipart/parts', 'user', list],
    ['POST', '/recording-uploads/{id}/multipart/parts:ticket', 'user', issueTicket],
    ['POST', '/recording-uploads/{id}/multipart:complete', 'user', complete],
  ];
}
