import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import {
  type CreateRecordingUploadRequest,
  type RecordingUpload,
  RecordingUploadCompleteness as Completeness,
  RecordingUploadSchema,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { HttpError } from '../core/httpError.ts';
import { Collection } from '../core/collection.ts';
import type { Store } from '../store.ts';
import { heardSeconds } from './heardPackets.ts';
import { probeAudio } from './probeAudio.ts';
import { createAsset, releaseFile } from './storedFile.ts';

/** Lengths are told in whole seconds, and each device measures them in its own way. */
const toleratedSeconds = 2;

/** Where the object store keeps the pieces of an upload until they are one recording. */
export const piecesOf = (uid: number, id: string) => `${uid}/recording-uploads/${id}/`;

/** How the pieces of an upload become one file at that key. */
type Join = (key: string, mimeType: string) => Promise<unknown>;

/** Recordings on their way to the service, piece by piece. */
export class Uploads {
  readonly #collection;
  readonly #finishing = new Map<string, Promise<RecordingUpload>>();

  constructor(private readonly store: Store) {
    this.#collection = new Collection(store.state, 'recording_upload', RecordingUploadSchema);
    // A kill may have come between the end of an upload and that of its pieces.
    for (const { uid, item } of this.#collection.all()) {
      const { recordingUploadId: id, status } = item;
      if (status !== Status.OPEN) store.objects.deleteFolder(piecesOf(uid, id));
    }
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
    return this.#collection.put(uid, upload.recordingUploadId, upload);
  }

  get({ uid, params }: ApiRequest) {
    return this.#collection.get(uid, params.id!);
  }

  /** The upload, as long as it takes more. */
  getOpen(call: ApiRequest) {
    const upload = this.get(call);
    if (upload.status === Status.OPEN) return upload;
    throw new HttpError(409, 'RECORDING_UPLOAD_INVALID_STATE', 'The upload has ended');
  }

  /** What has arrived whole goes, too, unless a moment holds it by now. */
  async abort(call: ApiRequest) {
    await this.#finishing.get(call.params.id!)?.catch(() => undefined);
    const { asset, ...upload } = this.get(call);
    if (!asset || !releaseFile(this.store, call.uid, asset.id)) this.getOpen(call);
    const { recordingUploadId: id } = upload;
    this.#collection.put(call.uid, id, { ...upload, status: Status.ABORTED });
    this.store.objects.deleteFolder(piecesOf(call.uid, id));
  }

  /** Makes one file of the pieces, which ends the upload. Who asks again is told the same. */
  async finish(call: ApiRequest, pieces: string[], durationMs: bigint, join: Join, isWhole = true) {
    const upload = this.get(call);
    const { recordingUploadId: id, status } = upload;
    if (status === Status.COMPLETED) return upload;
    this.getOpen(call);
    if (pieces.length === 0 || pieces.some((piece) => !this.store.objects.find(piece))) {
      throw new HttpError(409, 'RECORDING_UPLOAD_CONFLICT', 'Not all of the recording has arrived');
    }
    const completeness = isWhole ? Completeness.COMPLETE : Completeness.PARTIAL;
    const about = { completeness, candidateRecordedDurationMs: durationMs };
    const finishing =
      this.#finishing.get(id) ?? this.#complete(call, { ...upload, ...about }, join);
    this.#finishing.set(id, finishing);
    return finishing.finally(() => this.#finishing.delete(id));
  }

  /** The pieces go last: whatever ends the service in between, all of the recording is still there. */
  async #complete(call: ApiRequest, upload: RecordingUpload, join: Join) {
    const { recordingUploadId: id, filename, segmentMimeType, startedAt } = upload;
    const key = `${call.uid}/assets/${id}`;
    await join(key, segmentMimeType);
    const path = this.store.objects.pathOf(key);
    const told = Number(upload.candidateRecordedDurationMs) / 1000;
    const listened = await probeAudio(path);
    // A device that tells much less has slept in the middle, or was too busy to hear all of it live.
    const isDoubtful = listened.durationSec > told + toleratedSeconds;
    const durationSec = isDoubtful ? Math.ceil(await heardSeconds(path)) : listened.durationSec;
    const asset = createAsset(this.store, call.uid, key, {
      filename,
      sourceType: SourceType.AUDIO,
      durationSec: durationSec || Math.ceil(told),
      createdAt: startedAt ?? timestampNow(),
    });
    const completed = { ...upload, status: Status.COMPLETED, asset, updatedAt: timestampNow() };
    this.#collection.put(call.uid, id, completed);
    this.store.objects.deleteFolder(piecesOf(call.uid, id));
    return completed;
  }
}
