import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import {
  type CreateRecordingUploadRequest,
  type RecordingUpload,
  RecordingUploadCompleteness,
  RecordingUploadSchema,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Asked } from '../ground/calls.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import type { Store } from '../store.ts';
import { createAsset } from './recording.ts';

/** Where the object store keeps the pieces of an upload until they are one recording. */
export const piecesOf = ({ uid, params }: Asked) => `${uid}/recording-uploads/${params.id}/`;

/** Recordings on their way to the service, piece by piece. */
export class Uploads {
  readonly #shelf;
  readonly #finishing = new Map<string, Promise<RecordingUpload>>();

  constructor(private readonly store: Store) {
    this.#shelf = new Shelf(store.state, 'recording_upload', RecordingUploadSchema);
  }

  add(uid: number, about: CreateRecordingUploadRequest) {
    const { filename, segmentMimeType, startedAt, recording } = about;
    const now = timestampNow();
    const upload = create(RecordingUploadSchema, {
      recordingUploadId: randomUUID(),
      filename,
      segmentMimeType,
      startedAt,
      recording,
      status: Status.OPEN,
      createdAt: now,
      updatedAt: now,
    });
    return this.#shelf.put(uid, upload.recordingUploadId, upload);
  }

  get({ uid, params }: Asked) {
    return this.#shelf.get(uid, params.id!);
  }

  /** The upload, as long as it takes more. */
  getOpen(asked: Asked) {
    const upload = this.get(asked);
    if (upload.status === Status.OPEN) return upload;
    throw new Refusal(409, 'RECORDING_UPLOAD_INVALID_STATE', 'The upload has ended');
  }

  abort(asked: Asked) {
    const upload = this.getOpen(asked);
    this.#shelf.put(asked.uid, upload.recordingUploadId, { ...upload, status: Status.ABORTED });
    this.store.objects.deleteFolder(piecesOf(asked));
  }

  /** Makes one file of the pieces, which ends the upload. Who asks again is told the same. */
  async finish(asked: Asked, pieces: string[], durationMs: bigint) {
    const { recordingUploadId: id, status } = this.get(asked);
    if (status === Status.COMPLETED) return this.get(asked);
    const finishing = this.#finishing.get(id) ?? this.#join(asked, pieces, durationMs);
    this.#finishing.set(id, finishing);
    return finishing.finally(() => this.#finishing.delete(id));
  }

  /** The pieces go last: whatever ends the service in between, all of the recording is still there. */
  async #join(asked: Asked, pieces: string[], durationMs: bigint) {
    const { objects } = this.store;
    const { uid } = asked;
    const upload = this.getOpen(asked);
    const { recordingUploadId: id, filename, segmentMimeType } = upload;
    if (pieces.length === 0 || pieces.some((piece) => !objects.find(piece))) {
      throw new Refusal(409, 'RECORDING_UPLOAD_CONFLICT', 'Not all of the recording has arrived');
    }
    const key = `${uid}/assets/${id}`;
    await objects.join(pieces, key, segmentMimeType);
    const durationSec = Math.ceil(Number(durationMs) / 1000);
    const about = { filename, durationSec, sourceType: SourceType.AUDIO };
    const finished = this.#shelf.put(uid, id, {
      ...upload,
      status: Status.COMPLETED,
      completeness: RecordingUploadCompleteness.COMPLETE,
      candidateRecordedDurationMs: durationMs,
      asset: createAsset(this.store, uid, key, about),
      updatedAt: timestampNow(),
    });
    objects.deleteFolder(piecesOf(asked));
    return finished;
  }
}
