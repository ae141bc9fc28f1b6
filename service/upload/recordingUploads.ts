import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import {
  CreateRecordingUploadRequestSchema,
  CreateRecordingUploadResponseSchema,
  GetRecordingUploadResponseSchema,
  RecordingUploadCompleteness,
  RecordingUploadSchema,
  RecordingUploadStatus,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import type { Store } from '../store.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';
import { createAsset } from './recording.ts';

const uploadsOf = (state: State) => new Shelf(state, 'recording_upload', RecordingUploadSchema);

/** Where the object store keeps the pieces of an upload until they are one recording. */
export const piecesOf = ({ uid, params }: Asked) => `${uid}/recording-uploads/${params.id}/`;

/** The upload, as long as it takes more. */
export function openUpload({ state }: Store, { uid, params }: Asked) {
  const upload = uploadsOf(state).get(uid, params.id!);
  if (upload.status === RecordingUploadStatus.OPEN) return upload;
  throw new Refusal(409, 'RECORDING_UPLOAD_INVALID_STATE', 'The upload has ended');
}

/** Makes one file of the pieces, which ends the upload. */
export async function finishUpload(
  store: Store,
  asked: Asked,
  pieces: string[],
  durationMs: bigint,
) {
  const { objects, state } = store;
  const { uid } = asked;
  const upload = openUpload(store, asked);
  const { recordingUploadId: id, filename, segmentMimeType } = upload;
  if (pieces.length === 0 || pieces.some((piece) => !objects.find(piece))) {
    throw new Refusal(409, 'RECORDING_UPLOAD_CONFLICT', 'Not all of the recording has arrived');
  }
  const key = `${uid}/assets/${id}`;
  await objects.join(pieces, key, segmentMimeType);
  objects.deleteFolder(piecesOf(asked));
  const durationSec = Math.ceil(Number(durationMs) / 1000);
  const about = { filename, durationSec, sourceType: SourceType.AUDIO };
  return uploadsOf(state).put(uid, id, {
    ...upload,
    status: RecordingUploadStatus.COMPLETED,
    completeness: RecordingUploadCompleteness.COMPLETE,
    candidateRecordedDurationMs: durationMs,
    asset: createAsset(store, uid, key, about),
    updatedAt: timestampNow(),
  });
}

/** Recordings that arrive piece by piece, while they are made or afterwards. */
export const recordingUploads: Family = (ground) => {
  const uploads = uploadsOf(ground.state);

  function add(asked: Asked) {
    const { filename, segmentMimeType, startedAt, recording } = read(
      CreateRecordingUploadRequestSchema,
      asked,
    );
    const now = timestampNow();
    const upload = create(RecordingUploadSchema, {
      recordingUploadId: randomUUID(),
      filename,
      segmentMimeType,
      startedAt,
      recording,
      status: RecordingUploadStatus.OPEN,
      createdAt: now,
      updatedAt: now,
    });
    const recordingUpload = uploads.put(asked.uid, upload.recordingUploadId, upload);
    return reply(CreateRecordingUploadResponseSchema, { recordingUpload });
  }

  const get = ({ uid, params }: Asked) =>
    reply(GetRecordingUploadResponseSchema, { recordingUpload: uploads.get(uid, params.id!) });

  function abort(asked: Asked) {
    const upload = openUpload(ground, asked);
    ground.objects.deleteFolder(piecesOf(asked));
    const aborted = { ...upload, status: RecordingUploadStatus.ABORTED };
    uploads.put(asked.uid, upload.recordingUploadId, aborted);
    return { body: {} };
  }

  return {
    calls: [
      ['POST', '/recording-uploads', 'user', add],
      ['GET', '/recording-uploads/{id}', 'user', get],
      ['POST', '/recording-uploads/{id}:abort', 'user', abort],
    ],
  };
};
