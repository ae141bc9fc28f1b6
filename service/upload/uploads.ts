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
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { secondsWithoutGaps } from './packetsWithoutGaps.ts';
import { probeAudio } from './probeAudio.ts';
import { createAsset, releaseFile, uploadIdFor } from './storedFile.ts';

/**
 * Smaller differences in length are ignored, because lengths are in whole seconds and devices measure them differently.
 */
const toleratedSeconds = 2;

/** Returns the folder for the pieces of an upload. The folder is deleted when the upload ends. */
export const piecesOf = (uid: number, id: string) => `${uid}/recording-uploads/${id}/`;

/** Returns a condition for the addresses of pieces. They work only while the upload is open. */
export const piecesGrant = ({ uid, params }: ApiRequest) => `pieces ${uid} ${params.id}`;

/**
 * Deletes the open uploads of a recording, with the sound that has arrived. A device that returns later uploads its own
 * copy from the beginning.
 */
export function forgetOpenUploads(
  { collections: { recordingUploads }, objects }: Store,
  uid: number,
  recordingId: string,
) {
  for (const { uid: owner, item } of recordingUploads.with({ recording: { recordingId } })) {
    if (owner !== uid || item.status !== Status.OPEN) continue;
    recordingUploads.delete(uid, item.recordingUploadId);
    objects.deleteFolder(piecesOf(uid, item.recordingUploadId));
  }
}

/** What has arrived of a recording at the end of its upload. */
interface ArrivedRecording {
  /** The keys of its pieces, in their order. */
  pieces: string[];
  /** Set when pieces are missing, and the recording ends without them. */
  isIncomplete?: boolean;
  /** The length that the device reports. */
  durationMs: bigint;
  /** Joins the pieces to one file with the given key. */
  join(key: string, mimeType: string): Promise<unknown>;
}

/** Manages the uploads of recordings that arrive in pieces. */
export class Uploads {
  readonly #collection;
  readonly #finishing = new Map<string, Promise<RecordingUpload>>();

  constructor(private readonly store: Store) {
    this.#collection = store.collections.recordingUploads;
    // Refuse pieces that arrive after their upload has ended, or after it was deleted together with its moment.
    store.objects.grants.set('pieces', (subject) => {
      const [uid, id = ''] = subject.split(' ');
      return this.#collection.find(Number(uid), id)?.status === Status.OPEN;
    });
    // Delete pieces that are left because the service stopped while it was ending an upload.
    for (const { uid, item } of this.#collection.all()) {
      const { recordingUploadId: id, status } = item;
      if (status !== Status.OPEN) store.objects.deleteFolder(piecesOf(uid, id));
    }
  }

  /** Begins an upload. A repeated request returns the existing upload. */
  add(call: ApiRequest, request: CreateRecordingUploadRequest) {
    const recordingUploadId = uploadIdFor(call);
    const existing = this.#collection.find(call.uid, recordingUploadId);
    if (existing) return existing;
    const { filename, segmentMimeType, startedAt, recording } = request;
    const now = timestampNow();
    const upload = create(RecordingUploadSchema, {
      recordingUploadId,
      filename,
      segmentMimeType,
      startedAt,
      recording,
      status: Status.OPEN,
      createdAt: now,
      updatedAt: now,
    });
    return this.#collection.put(call.uid, recordingUploadId, upload);
  }

  get({ uid, params }: ApiRequest) {
    return this.#collection.get(uid, params.id!);
  }

  /** Returns an upload. Throws if it has ended. */
  getOpen(call: ApiRequest) {
    const upload = this.get(call);
    if (upload.status === Status.OPEN) return upload;
    throw new HttpError(409, 'RECORDING_UPLOAD_INVALID_STATE', 'The upload has ended');
  }

  /** Cancels an upload, and deletes the sound that has arrived. Throws if a moment already uses the recording. */
  async abort(call: ApiRequest) {
    await this.#finishing.get(call.params.id!)?.catch(() => undefined);
    const { asset, ...upload } = this.get(call);
    if (!asset || !releaseFile(this.store, call.uid, asset.id)) this.getOpen(call);
    const { recordingUploadId: id } = upload;
    this.#collection.put(call.uid, id, { ...upload, status: Status.ABORTED });
    this.store.objects.deleteFolder(piecesOf(call.uid, id));
  }

  /** Joins the pieces to one file, and ends the upload. A repeated request gets the same response. */
  async finish(call: ApiRequest, recording: ArrivedRecording) {
    const { pieces, isIncomplete, durationMs, join } = recording;
    const upload = this.get(call);
    const { recordingUploadId: id, status } = upload;
    if (status === Status.COMPLETED) return upload;
    this.getOpen(call);
    if (pieces.length === 0 || pieces.some((piece) => !this.store.objects.find(piece))) {
      throw new HttpError(409, 'RECORDING_UPLOAD_CONFLICT', 'Not all of the recording has arrived');
    }
    const completeness = isIncomplete ? Completeness.PARTIAL : Completeness.COMPLETE;
    const fields = { completeness, candidateRecordedDurationMs: durationMs };
    const finishing =
      this.#finishing.get(id) ?? this.#complete(call, { ...upload, ...fields }, join);
    this.#finishing.set(id, finishing);
    return finishing.finally(() => this.#finishing.delete(id));
  }

  /**
   * Creates the recording. Deletes the pieces last, so that the work can be repeated if the service stops in between.
   */
  async #complete(call: ApiRequest, upload: RecordingUpload, join: ArrivedRecording['join']) {
    const { recordingUploadId: id, filename, segmentMimeType, startedAt } = upload;
    const key = `${call.uid}/assets/${id}`;
    await join(key, segmentMimeType);
    const path = this.store.objects.pathOf(key);
    const reportedSeconds = Number(upload.candidateRecordedDurationMs) / 1000;
    const { durationSec: measuredSeconds } = await probeAudio(path);
    // A file that is much longer than the device reports contains gaps, for example because the device was asleep.
    const hasGaps = measuredSeconds > reportedSeconds + toleratedSeconds;
    const seconds = hasGaps ? Math.ceil(await secondsWithoutGaps(path)) : measuredSeconds;
    // If the moment was deleted during this work, the upload is gone, too, and `get` throws.
    if (!this.#collection.find(call.uid, id)) this.store.objects.delete(key);
    this.get(call);
    const asset = createAsset(this.store, call.uid, key, {
      filename,
      sourceType: SourceType.AUDIO,
      durationSec: seconds || Math.ceil(reportedSeconds),
      createdAt: startedAt ?? timestampNow(),
    });
    const completed = { ...upload, status: Status.COMPLETED, asset, updatedAt: timestampNow() };
    this.#collection.put(call.uid, id, completed);
    this.store.objects.deleteFolder(piecesOf(call.uid, id));
    return completed;
  }
}
