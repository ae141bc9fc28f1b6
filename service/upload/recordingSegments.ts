/*
 * Lets a client upload a recording as separately playable segments and join them at the end. For
 * each segment, `begin` records what the client announces, including its digest, and returns an
 * upload form. The file then goes to the object store without passing through these functions, so
 * the status is worked out on each read by comparing the stored file with the announced digest.
 * `finish` relies on the same status to choose the segments that it joins.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  FinalizeRecordingUploadRequestSchema,
  FinalizeRecordingUploadResponseSchema,
  GetRecordingUploadSegmentResponseSchema,
  InitiateRecordingSegmentUploadRequestSchema,
  InitiateRecordingSegmentUploadResponseSchema,
  ListRecordingUploadSegmentsRequestSchema,
  ListRecordingUploadSegmentsResponseSchema,
  RecordingUploadFinalizationMode,
  type RecordingUploadSegment,
  RecordingUploadSegmentSchema,
  RecordingUploadSegmentStatus as Status,
} from '#schema/vorlane/recording/v1/segment_upload_pb.ts';
import { GetRecordingUploadResponseSchema } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import { joinAudio } from './joinAudio.ts';
import { piecesGrant, piecesOf, type Uploads } from './uploads.ts';

const damagedSegment = () =>
  new HttpError(409, 'RECORDING_SEGMENT_INVALID', 'A segment is damaged');

/** Handles the upload of a recording in segments, each of which can be played by itself. */
export function segmentCalls(
  { objects, addresses, state }: ServiceContext,
  uploads: Uploads,
): Route[] {
  const collection = new Collection(state, 'recording_segment', RecordingUploadSegmentSchema);

  const keyOf = ({ uid, params }: ApiRequest, sequence: number) =>
    `${piecesOf(uid, params.id!)}segment-${sequence}`;

  /** Returns a segment with its current status, which depends on the file in the object store. */
  function withStoredSound(
    call: ApiRequest,
    segment: RecordingUploadSegment,
  ): RecordingUploadSegment {
    // Without a file, the segment keeps the status it was recorded with, which is `PENDING`. The
    // result is a copy and isn't saved, so a later change in the object store shows up on the next
    // read. The duration is the one that the client announced.
    const stored = objects.find(keyOf(call, segment.sequence));
    if (!stored) return segment;
    const status = stored.sha256 === segment.sha256 ? Status.AVAILABLE : Status.INVALID;
    return { ...segment, status, durationMs: segment.candidateDurationMs };
  }

  function begin(call: ApiRequest) {
    const request = read(InitiateRecordingSegmentUploadRequestSchema, call);
    const { recordingUploadId, segmentMimeType } = uploads.getOpen(call);
    const key = keyOf(call, request.sequence);
    const now = timestampNow();
    const segment = create(RecordingUploadSegmentSchema, {
      ...request,
      $typeName: undefined,
      recordingUploadId,
      status: Status.PENDING,
      createdAt: now,
      updatedAt: now,
    });
    // The key contains the sequence, so a repeated request replaces the entry for its segment.
    // This has to happen whether or not a file exists, because the stored file is judged by the
    // newly announced digest.
    collection.put(call.uid, key, segment);
    const current = withStoredSound(call, segment);
    // A client that repeats its request after a lost response needn't send the same bytes again.
    if (current.status === Status.AVAILABLE) {
      const outcome = { case: 'alreadyAvailable' as const, value: true };
      return reply(InitiateRecordingSegmentUploadResponseSchema, { segment: current, outcome });
    }
    // Whatever is stored here doesn't match the digest. If it stayed, the segment would count as
    // `INVALID` and `finish` would refuse the whole upload until a new file arrived.
    objects.delete(key);
    const size = Number(request.sizeBytes);
    const ticket = addresses.uploadForm(call.headers.host!, key, segmentMimeType, size, {
      grant: piecesGrant(call),
    });
    const outcome = { case: 'ticket' as const, value: ticket };
    // Returns `segment` rather than `current`, whose status may still describe the file that was
    // just deleted.
    return reply(InitiateRecordingSegmentUploadResponseSchema, { segment, outcome });
  }

  function get(call: ApiRequest) {
    // The sequence is text in the path. As a number, it gives the same key that `begin` has used.
    const segment = collection.get(call.uid, keyOf(call, Number(call.params.sequence)));
    return reply(GetRecordingUploadSegmentResponseSchema, {
      segment: withStoredSound(call, segment),
    });
  }

  // Sorted by sequence, because segments may arrive in any order, while paging and joining need
  // the order of the recording.
  const segmentsOf = (call: ApiRequest) =>
    collection
      .of(call.uid)
      .filter(({ recordingUploadId }) => recordingUploadId === call.params.id)
      .map((segment) => withStoredSound(call, segment))
      .sort((one, other) => one.sequence - other.sequence);

  /** Returns an upload, with the number of segments that have arrived. */
  function getUpload(call: ApiRequest) {
    const upload = uploads.get(call);
    const available = segmentsOf(call).filter(({ status }) => status === Status.AVAILABLE);
    const recordingUpload = {
      ...upload,
      availableSegmentCount: available.length,
      availableDurationMs: available.reduce((sum, { durationMs }) => sum + durationMs, 0n),
    };
    return reply(GetRecordingUploadResponseSchema, { recordingUpload });
  }

  function list(call: ApiRequest) {
    const { page: pageRequest } = read(ListRecordingUploadSegmentsRequestSchema, call);
    uploads.get(call);
    const { page, pageInfo } = cursorPage(segmentsOf(call), pageRequest);
    return reply(ListRecordingUploadSegmentsResponseSchema, { segments: page, pageInfo });
  }

  async function finish(call: ApiRequest) {
    const request = read(FinalizeRecordingUploadRequestSchema, call);
    const { expectedSegmentCount, candidateRecordedDurationMs: durationMs, mode } = request;
    const segments = segmentsOf(call);
    // One damaged segment stops the upload in either mode, even if its sequence is above the
    // expected count.
    if (segments.some(({ status }) => status === Status.INVALID)) throw damagedSegment();
    const available = segments.filter(
      ({ sequence, status }) =>
        sequence > 0 && sequence <= expectedSegmentCount && status === Status.AVAILABLE,
    );
    // Sequences start at 1 and each has one entry, so comparing the counts is enough to notice a
    // missing segment. With 3 expected and only 1 and 3 available, 2 < 3 makes the upload
    // incomplete. The mode `AVAILABLE_SEGMENTS` then joins 1 and 3, while any other mode uses
    // none.
    const isIncomplete = available.length < expectedSegmentCount;
    const mayBeIncomplete = mode === RecordingUploadFinalizationMode.AVAILABLE_SEGMENTS;
    // Without pieces, the upload is refused.
    const used = isIncomplete && !mayBeIncomplete ? [] : available;
    const pieces = used.map(({ sequence }) => keyOf(call, sequence));
    const join = (key: string, mimeType: string) => {
      const paths = pieces.map((piece) => objects.pathOf(piece));
      // Whatever makes `joinAudio` fail, the client gets the same 409 as for a segment with a
      // wrong digest.
      const write = (path: string) =>
        joinAudio(paths, mimeType, path).catch(() => {
          throw damagedSegment();
        });
      return objects.make(key, mimeType, write);
    };
    const recordingUpload = await uploads.finish(call, { pieces, isIncomplete, durationMs, join });
    return reply(FinalizeRecordingUploadResponseSchema, { recordingUpload });
  }

  return [
    ['GET', '/recording-uploads/{id}', 'user', getUpload],
    ['POST', '/recording-uploads/{id}/segments:initiate', 'user', begin],
    ['GET', '/recording-uploads/{id}/segments', 'user', list],
    ['GET', '/recording-uploads/{id}/segments/{sequence}', 'user', get],
    ['POST', '/recording-uploads/{id}:finalize', 'user', finish],
  ];
}
