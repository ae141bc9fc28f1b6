import {
  CreateRecordingUploadRequestSchema,
  CreateRecordingUploadResponseSchema,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { partCalls } from './recordingParts.ts';
import { segmentCalls } from './recordingSegments.ts';
import { Uploads } from './uploads.ts';

/** Recordings that arrive piece by piece, while they are made or afterwards. */
export const recordingUploads: Family = (ground) => {
  const uploads = new Uploads(ground);

  function add(asked: Asked) {
    const recordingUpload = uploads.add(asked.uid, read(CreateRecordingUploadRequestSchema, asked));
    return reply(CreateRecordingUploadResponseSchema, { recordingUpload });
  }

  function abort(asked: Asked) {
    uploads.abort(asked);
    return { body: {} };
  }

  return {
    calls: [
      ['POST', '/recording-uploads', 'user', add],
      ['POST', '/recording-uploads/{id}:abort', 'user', abort],
      ...partCalls(ground, uploads),
      ...segmentCalls(ground, uploads),
    ],
  };
};
