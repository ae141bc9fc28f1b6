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
import type { Asked, Call, Ground } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import { joinAudio } from './joinAudio.ts';
import { piecesOf, type Uploads } from './uploads.ts';

const notRecorded = () =>
  new Refusal(409, 'RECORDING_SEGMENT_INVALID', 'A segment is not what was recorded');

/** A recording that arrives as segments, each of which can be played alone. */
export function segmentCalls({ objects, state }: Ground, uploads: Uploads): Call[] {
  const shelf = new Shelf(state, 'recording_segment', RecordingUploadSegmentSchema);

  const keyOf = ({ uid, params }: Asked, sequence: number) =>
    `${piecesOf(uid, params.id!)}segment-${sequence}`;

  /** The segment with what has become of it in the object store. */
  function seen(asked: Asked, segment: RecordingUploadSegment): RecordingUploadSegment {
    const stored = objects.find(keyOf(asked, segment.sequence));
    if (!stored) return segment;
    const isWhole = stored.sha256 === segment.sha256;
    const status = isWhole ? Status.AVAILABLE : Status.INVALID;
    return { ...segment, status, durationMs: segment.candidateDurationMs };
  }

  function begin(asked: Asked) {
    const wanted = read(InitiateRecordingSegmentUploadRequestSchema, asked);
    const { recordingUploadId, segmentMimeType } = uploads.getOpen(asked);
    const key = keyOf(asked, wanted.sequence);
    const now = timestampNow();
    const segment = create(RecordingUploadSegmentSchema, {
      ...wanted,
      $typeName: undefined,
      recordingUploadId,
      status: Status.PENDING,
      createdAt: now,
      updatedAt: now,
    });
    shelf.put(asked.uid, key, segment);
    const current = seen(asked, segment);
    if (current.status === Status.AVAILABLE) {
      const outcome = { case: 'alreadyAvailable' as const, value: true };
      return reply(InitiateRecordingSegmentUploadResponseSchema, { segment: current, outcome });
    }
    objects.delete(key);
    const size = Number(wanted.sizeBytes);
    const ticket = objects.form(asked.headers.host!, key, segmentMimeType, size);
    const outcome = { case: 'ticket' as const, value: ticket };
    return reply(InitiateRecordingSegmentUploadResponseSchema, { segment, outcome });
  }

  function get(asked: Asked) {
    const segment = shelf.get(asked.uid, keyOf(asked, Number(asked.params.sequence)));
    return reply(GetRecordingUploadSegmentResponseSchema, { segment: seen(asked, segment) });
  }

  const segmentsOf = (asked: Asked) =>
    shelf
      .of(asked.uid)
      .filter(({ recordingUploadId }) => recordingUploadId === asked.params.id)
      .map((segment) => seen(asked, segment))
      .sort((one, other) => one.sequence - other.sequence);

  /** The upload with how many of its segments are there. */
  function getUpload(asked: Asked) {
    const upload = uploads.get(asked);
    const available = segmentsOf(asked).filter(({ status }) => status === Status.AVAILABLE);
    const recordingUpload = {
      ...upload,
      availableSegmentCount: available.length,
      availableDurationMs: available.reduce((sum, { durationMs }) => sum + durationMs, 0n),
    };
    return reply(GetRecordingUploadResponseSchema, { recordingUpload });
  }

  function list(asked: Asked) {
    const { page: wanted } = read(ListRecordingUploadSegmentsRequestSchema, asked);
    uploads.get(asked);
    const { page, pageInfo } = cursorPage(segmentsOf(asked), wanted);
    return reply(ListRecordingUploadSegmentsResponseSchema, { segments: page, pageInfo });
  }

  async function finish(asked: Asked) {
    const request = read(FinalizeRecordingUploadRequestSchema, asked);
    const segments = segmentsOf(asked);
    if (segments.some(({ status }) => status === Status.INVALID)) throw notRecorded();
    const { expectedSegmentCount: count, candidateRecordedDurationMs: duration } = request;
    const stored = segments
      .filter(
        ({ sequence, status }) => sequence > 0 && sequence <= count && status === Status.AVAILABLE,
      )
      .map(({ sequence }) => keyOf(asked, sequence));
    const isWhole = stored.length === count;
    const takesPart = request.mode === RecordingUploadFinalizationMode.AVAILABLE_SEGMENTS;
    const pieces = isWhole || takesPart ? stored : [];
    const join = async (key: string, mimeType: string) => {
      const files = await Promise.all(pieces.map((piece) => objects.read(piece)));
      const recording = await joinAudio(files, mimeType).catch(() => {
        throw notRecorded();
      });
      await objects.put(key, mimeType, recording);
    };
    const recordingUpload = await uploads.finish(asked, pieces, duration, join, isWhole);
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
