import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { timestampNow } from '@bufbuild/protobuf/wkt';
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
import { create } from '#schema/runtime.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { inDays } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillRecording } from '../moments/playback.ts';
import type { Stretch } from './broadcastRecording.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { organizedBy, organizedConference, organizedSession } from './organizerAccess.ts';
import { lastWordsMs, publicPartsOf } from './publicParts.ts';
import { filmedIn, indexOfFilmedPart, partsFolder, uploadsOf, videoKey } from './sentVideos.ts';
import { makeSeekable } from './makeSeekable.ts';

const megabyte = 1024 * 1024;
const hourMs = 60 * 60_000;
const mostAttempts = 3;
/** How often the service checks whether a recording has ended, so that its video can be processed. */
const lookEveryMs = 1000;

/** Whether the device had recorded sound that the service didn't have yet when the recording left the air. */
const lacksSound = ({ recordedMs = Infinity, arrivedMs = 0 }: NonNullable<Stretch['left']>) =>
  recordedMs - arrivedMs > lastWordsMs;

/** Receives the videos of broadcasts in parts, and turns them into replays. */
export const replayUploads: Controller = (context) => {
  const { objects, collections, state } = context;
  const uploads = collections.replayUploads;
  // A part is refused if its upload has ended or was deleted, or if its sender no longer organizes the conference.
  objects.grants.set('replay', (about) => {
    const [uid, id = ''] = about.split(' ');
    const upload = uploads.find(Number(uid), id);
    return (
      upload?.status === Status.OPEN &&
      organizedBy(context, Number(uid)).some(
        ({ conference }) => conference.conferenceId === upload.conferenceId,
      )
    );
  });

  const put = (uid: number, upload: ConferenceReplayUpload) =>
    uploads.put(uid, upload.replayUploadId, { ...upload, updatedAt: timestampNow() });

  const partsOf = (uid: number, upload: ConferenceReplayUpload) =>
    objects
      .list(partsFolder(uid, upload))
      .map(({ key, size }) => ({ key, partNumber: Number(key.split('/').at(-1)), sizeBytes: size }))
      .toSorted((one, other) => one.partNumber - other.partNumber);

  const present = (uid: number, upload: ConferenceReplayUpload) => ({
    replayUpload: { ...upload, uploadedPartCount: partsOf(uid, upload).length },
  });

  function find(call: ApiRequest) {
    const upload = uploads.get(call.uid, call.params.upload!);
    organizedConference(context, { ...call, params: { conference: String(upload.conferenceId) } });
    return upload;
  }

  function findOpen(call: ApiRequest) {
    const upload = find(call);
    if (upload.status === Status.OPEN) return upload;
    throw new HttpError(409, 'CONFERENCE_REPLAY_UPLOAD_INVALID_STATE', 'The upload has ended');
  }

  function initiate(call: ApiRequest) {
    const about = read(InitiateConferenceReplayUploadRequestSchema, call);
    const { owner, conference, session } = organizedSession(context, call);
    const { broadcast: id } = call.params;
    const { broadcastId } = chosenBroadcast(context, owner, session.sessionId, id)!;
    // Videos of deleted recordings leave gaps in the numbers, so the new number follows the highest one.
    const numbers = uploadsOf(context, { broadcastId }).map(({ item }) => item.replayPartNumber);
    const { kind, filename, mimeType, startedAt } = about;
    const upload = create(ConferenceReplayUploadSchema, {
      replayUploadId: randomUUID(),
      conferenceId: conference.conferenceId,
      sessionId: session.sessionId,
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
      ...present(call.uid, put(call.uid, upload)),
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
    const key = partsFolder(call.uid, upload) + Number(call.params.part);
    const { url, expiresAt } = objects.address(
      call.headers.host!,
      key,
      'PUT',
      `replay ${call.uid} ${upload.replayUploadId}`,
    );
    const headers = { 'Content-Type': upload.mimeType, 'Content-MD5': contentMd5 };
    const ticket = { uploadUrl: url, method: 'PUT', headers, expiresAt };
    return reply(InitiateConferenceReplayUploadPartResponseSchema, { ticket });
  }

  const list = (call: ApiRequest) =>
    reply(ListConferenceReplayUploadedPartsResponseSchema, {
      parts: partsOf(call.uid, find(call)).map(({ partNumber, sizeBytes }) => ({
        partNumber,
        sizeBytes,
      })),
    });

  /** Returns where the public part of a video ends, in milliseconds, or undefined if the whole video is public. */
  async function endOf(uid: number, upload: ConferenceReplayUpload): Promise<number | undefined> {
    const publicPartOf = (by: number, item: ConferenceReplayUpload) => {
      const parts = publicPartsOf(context, upload);
      return parts[indexOfFilmedPart(parts, filmedIn(by, item))];
    };
    const filmed = publicPartOf(uid, upload);
    if (!filmed?.left) return undefined;
    // Wait until the device has had enough time to stop recording after its broadcast.
    const settledMs = filmed.left.atMs + lastWordsMs;
    await wait(Math.max(0, settledMs - Date.now()), undefined, { ref: false });
    // Sound that arrives late may show that more of the video is public, so wait until the recording has ended.
    while (lacksSound(filmed.left) && isStillRecording(context, filmed.uid, filmed.runId))
      await wait(lookEveryMs, undefined, { ref: false });
    const { publicUntilMs, runId } = publicPartOf(uid, upload) ?? {};
    if (publicUntilMs === undefined) return undefined;
    const earlierMs = uploadsOf(context, upload)
      .filter(({ item }) => item.replayPartNumber < upload.replayPartNumber)
      .filter(({ uid: by, item }) => publicPartOf(by, item)?.runId === runId)
      .reduce((sum, { item }) => sum + Number(item.durationMs), 0);
    return Math.max(1, publicUntilMs - earlierMs);
  }

  /**
   * Joins the parts to one video. The parts are deleted last, so that the work can be repeated if the service stops in
   * between.
   */
  async function finish(uid: number, upload: ConferenceReplayUpload) {
    const keys = partsOf(uid, upload).map(({ key }) => key);
    const endMs = await endOf(uid, upload);
    if (keys.length > 0) {
      await objects.join(keys, videoKey(uid, upload), upload.mimeType);
      await makeSeekable(context, videoKey(uid, upload), { endMs });
      await context.processingHeld;
    }
    if (state.isClosed) return;
    const lengthMs = Math.min(Number(upload.durationMs), endMs ?? Infinity);
    const completed = { ...upload, status: Status.COMPLETED, durationMs: BigInt(lengthMs) };
    if (uploads.find(uid, upload.replayUploadId)) put(uid, completed);
    // The broadcast was deleted during this work.
    else objects.delete(videoKey(uid, upload));
    objects.deleteFolder(partsFolder(uid, upload));
  }

  /** Finishes a video. If that fails, tries again every hour. After the last attempt, guests no longer wait for it. */
  async function finishLater(uid: number, upload: ConferenceReplayUpload, attempt = 1) {
    try {
      await finish(uid, upload);
    } catch (failure) {
      // If the video was deleted during this work, the failure doesn't matter.
      if (state.isClosed || !uploads.find(uid, upload.replayUploadId)) return;
      console.error(failure);
      if (attempt === mostAttempts)
        state.withReserve(() => put(uid, { ...upload, status: Status.FAILED }));
      else setTimeout(() => void finishLater(uid, upload, attempt + 1), hourMs).unref();
    }
  }

  function complete(call: ApiRequest) {
    const { parts, sizeBytes, candidateDurationMs } = read(
      CompleteConferenceReplayUploadRequestSchema,
      call,
    );
    const upload = find(call);
    const isOver = upload.status === Status.FINALIZING || upload.status === Status.COMPLETED;
    if (isOver)
      return reply(CompleteConferenceReplayUploadResponseSchema, present(call.uid, upload));
    const stored = partsOf(call.uid, findOpen(call));
    const isSame =
      stored.length > 0 &&
      stored.length === parts.length &&
      stored.every(({ partNumber, sizeBytes: size }, place) => {
        const told = parts[place]!;
        return (
          partNumber === place + 1 && told.partNumber === partNumber && told.sizeBytes === size
        );
      });
    if (!isSame)
      throw new HttpError(
        409,
        'CONFERENCE_REPLAY_UPLOAD_CONFLICT',
        'Parts of the video are missing',
      );
    const finalizing = put(call.uid, {
      ...upload,
      status: Status.FINALIZING,
      sizeBytes,
      durationMs: candidateDurationMs,
    });
    void finishLater(call.uid, finalizing);
    return reply(CompleteConferenceReplayUploadResponseSchema, present(call.uid, finalizing));
  }

  function abort(call: ApiRequest) {
    const upload = findOpen(call);
    objects.deleteFolder(partsFolder(call.uid, upload));
    const aborted = put(call.uid, { ...upload, status: Status.ABORTED });
    return reply(AbortConferenceReplayUploadResponseSchema, present(call.uid, aborted));
  }

  // Finish the videos whose processing has failed, or was interrupted by a restart.
  for (const { uid, item } of uploads.all())
    if ([Status.FINALIZING, Status.FAILED].includes(item.status)) void finishLater(uid, item);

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
