/*
 * Takes a replay video from the opening of its upload through its numbered parts to completion or
 * abortion. The stored status decides what is accepted: parts can be sent, and the upload aborted,
 * only while it is OPEN. The parts themselves are not kept in the upload's record but looked up
 * through uploadedPartsOf whenever they are needed. Completion sets FINALIZING and leaves the rest
 * to finishReplay, which runs in the background and is started again for unfinished uploads when
 * the controller is created.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  AbortConferenceReplayUploadResponseSchema,
  CompleteConferenceReplayUploadRequestSchema,
  CompleteConferenceReplayUploadResponseSchema,
  type ConferenceReplayUpload,
  ConferenceReplayUploadSchema,
  ConferenceReplayUploadStatus as Status,
  GetConferenceReplayUploadResponseSchema,
  InitiateConferenceReplayUploadPartRequestSchema,
  InitiateConferenceReplayUploadPartResponseSchema,
  InitiateConferenceReplayUploadRequestSchema,
  InitiateConferenceReplayUploadResponseSchema,
  ListConferenceReplayUploadedPartsResponseSchema,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import type { Controller } from '../controller.ts';
import { inDays } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { finishReplay } from './finishReplay.ts';
import { organizedSession } from './organizerAccess.ts';
import { partsFolder, putUpload, uploadedPartsOf, uploadsOf } from './sentVideos.ts';

const megabyte = 1024 * 1024;

/** Receives the videos of broadcasts in parts, and turns them into replays. */
export const replayUploads: Controller = (context) => {
  const { objects, addresses } = context;
  const uploads = context.collections.replayUploads;
  // A part is refused if its upload has ended or was deleted.
  objects.grants.set('replay', (subject) => {
    // Must match the grant that initiatePart writes: of "replay 7 abc", the part after the first
    // word arrives here, so 7 is the user and abc the upload.
    const [uid, id = ''] = subject.split(' ');
    return uploads.find(Number(uid), id)?.status === Status.OPEN;
  });

  // The count is taken afresh for each reply and replaces whatever the record holds.
  const present = (uid: number, upload: ConferenceReplayUpload) => ({
    replayUpload: { ...upload, uploadedPartCount: uploadedPartsOf(context, uid, upload).length },
  });

  // Looks only among the uploads of the calling user.
  const find = ({ uid, params }: ApiRequest) => uploads.get(uid, params.upload!);

  // Each status other than OPEN leads to the 409, including FAILED.
  function findOpen(call: ApiRequest) {
    const upload = find(call);
    if (upload.status === Status.OPEN) return upload;
    throw new HttpError(409, 'CONFERENCE_REPLAY_UPLOAD_INVALID_STATE', 'The upload has ended');
  }

  function initiate(call: ApiRequest) {
    const request = read(InitiateConferenceReplayUploadRequestSchema, call);
    const { conferenceId, sessionId } = organizedSession(context, call);
    const { broadcast: id } = call.params;
    const { broadcastId } = chosenBroadcast(context, call.uid, sessionId, id)!;
    // Videos of deleted recordings leave gaps in the numbers, so the new number follows the highest one.
    const numbers = uploadsOf(context, { broadcastId }).map(({ item }) => item.replayPartNumber);
    const { kind, filename, mimeType, startedAt } = request;
    // replayPartNumber is the place of this video among those of the broadcast, not a part of the
    // upload. If videos 1 and 3 remain, the new one gets 4. The 0 makes the first one 1, since the
    // maximum of no numbers would be -Infinity.
    const upload = create(ConferenceReplayUploadSchema, {
      replayUploadId: randomUUID(),
      conferenceId,
      sessionId,
      broadcastId,
      replayPartNumber: Math.max(0, ...numbers) + 1,
      kind,
      filename,
      mimeType,
      startedAt,
      status: Status.OPEN,
      createdAt: timestampNow(),
      expiresAt: inDays(7),
    });
    return reply(InitiateConferenceReplayUploadResponseSchema, {
      ...present(call.uid, putUpload(context, call.uid, upload)),
      minimumPartSizeBytes: 1,
      maximumPartSizeBytes: 100 * megabyte,
      recommendedPartSizeBytes: 8 * megabyte,
      maximumPartCount: 10_000,
      recommendedConcurrentPartUploads: 1,
    });
  }

  function initiatePart(call: ApiRequest) {
    const { contentMd5 } = read(InitiateConferenceReplayUploadPartRequestSchema, call);
    const upload = findOpen(call);
    // The number is the name of the object in the upload's folder, so a part that is sent again
    // goes to the same key. Number() also makes "07" and "7" the same part.
    const key = partsFolder(call.uid, upload) + Number(call.params.part);
    const { url, expiresAt } = addresses.forWriting(
      call.headers.host!,
      key,
      `replay ${call.uid} ${upload.replayUploadId}`,
    );
    const headers = { 'Content-Type': upload.mimeType, 'Content-MD5': contentMd5 };
    const ticket = { uploadUrl: url, method: 'PUT', headers, expiresAt };
    return reply(InitiateConferenceReplayUploadPartResponseSchema, { ticket });
  }

  // Uses find instead of findOpen, so the parts can be listed in any status.
  const list = (call: ApiRequest) =>
    reply(ListConferenceReplayUploadedPartsResponseSchema, {
      parts: uploadedPartsOf(context, call.uid, find(call)).map(({ partNumber, sizeBytes }) => ({
        partNumber,
        sizeBytes,
      })),
    });

  function complete(call: ApiRequest) {
    const { parts, sizeBytes, candidateDurationMs } = read(
      CompleteConferenceReplayUploadRequestSchema,
      call,
    );
    const upload = find(call);
    // A repeated call, for example after a lost reply, gets the current state instead of an error,
    // and does not start finishReplay a second time.
    const isOver = upload.status === Status.FINALIZING || upload.status === Status.COMPLETED;
    if (isOver)
      return reply(CompleteConferenceReplayUploadResponseSchema, present(call.uid, upload));
    // findOpen turns away the statuses that are left, such as ABORTED and FAILED.
    const stored = uploadedPartsOf(context, call.uid, findOpen(call));
    // The stored parts must run from 1 without gaps, and the client must name the same numbers and
    // sizes in the same order. Stored parts 1 and 3 fail at index 1, where 2 is expected.
    const isSame =
      stored.length > 0 &&
      stored.length === parts.length &&
      stored.every(({ partNumber, sizeBytes: size }, index) => {
        // Exists for each index, because the lengths were compared first.
        const told = parts[index]!;
        return (
          partNumber === index + 1 && told.partNumber === partNumber && told.sizeBytes === size
        );
      });
    if (!isSame)
      throw new HttpError(
        409,
        'CONFERENCE_REPLAY_UPLOAD_CONFLICT',
        'Parts of the video are missing',
      );
    // Stored before finishReplay starts, so that later calls see that the upload is over, and a
    // restart finds it and continues. The size and duration are those that the client has stated.
    const finalizing = putUpload(context, call.uid, {
      ...upload,
      status: Status.FINALIZING,
      sizeBytes,
      durationMs: candidateDurationMs,
    });
    // Not awaited: the client gets its reply while the video is still being processed, and must
    // ask for the upload again to learn the outcome. An error here reaches only the log.
    finishReplay(context, call.uid, finalizing).catch(console.error);
    return reply(CompleteConferenceReplayUploadResponseSchema, present(call.uid, finalizing));
  }

  function abort(call: ApiRequest) {
    const upload = findOpen(call);
    objects.deleteFolder(partsFolder(call.uid, upload));
    // The record is kept, so the upload can still be read after its parts are gone. A second abort
    // ends in the 409 of findOpen.
    const aborted = putUpload(context, call.uid, { ...upload, status: Status.ABORTED });
    return reply(AbortConferenceReplayUploadResponseSchema, present(call.uid, aborted));
  }

  // Finish the videos whose processing has failed, or was interrupted by a restart.
  for (const { uid, item } of uploads.all())
    if ([Status.FINALIZING, Status.FAILED].includes(item.status))
      finishReplay(context, uid, item).catch(console.error);

  const upload = '/organizer/conference-replay-uploads/{upload}';
  return {
    calls: [
      [
        'POST',
        '/organizer/conferences/{conference}/sessions/{session}/broadcasts/{broadcast}/replay-uploads:initiate',
        'user',
        initiate,
      ],
      ['POST', `${upload}/parts/{part}:initiate`, 'user', initiatePart],
      ['GET', `${upload}/parts`, 'user', list],
      ['POST', `${upload}:complete`, 'user', complete],
      [
        'GET',
        upload,
        'user',
        (call) => reply(GetConferenceReplayUploadResponseSchema, present(call.uid, find(call))),
      ],
      ['POST', `${upload}:abort`, 'user', abort],
    ],
  };
};
