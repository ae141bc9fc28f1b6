/*
 * Provides the calls that begin and abort an upload of a recording, and adds those that fill and
 * complete it in parts or in segments. Both groups get the same `Uploads` object, so an upload
 * begun here can be continued by either.
 */
import {
  CreateRecordingUploadRequestSchema,
  CreateRecordingUploadResponseSchema,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { partCalls } from './recordingParts.ts';
import { segmentCalls } from './recordingSegments.ts';
import { Uploads } from './uploads.ts';

/** Handles the upload of recordings in pieces, during the recording or afterwards. */
export const recordingUploads: Controller = (context) => {
  const uploads = new Uploads(context);

  function add(call: ApiRequest) {
    const recordingUpload = uploads.add(call, read(CreateRecordingUploadRequestSchema, call));
    return reply(CreateRecordingUploadResponseSchema, { recordingUpload });
  }

  async function abort(call: ApiRequest) {
    // Awaited, so that a refusal reaches the client instead of the empty reply.
    await uploads.abort(call);
    return { body: {} };
  }

  return {
    calls: [
      ['POST', '/recording-uploads', 'user', add],
      ['POST', '/recording-uploads/{id}:abort', 'user', abort],
      ...partCalls(context, uploads),
      ...segmentCalls(context, uploads),
    ],
  };
};
