import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { RunProgressDetail, RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import {
  type MomentDetailMessage,
  type MomentMessage,
  MomentStatus,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  MomentProcessingJobSchema,
  MomentProcessingJobStatus,
  ProcessMomentRequestSchema,
  RegenerateMomentSummaryRequestSchema,
  StartMomentProcessingJobResponseSchema,
} from '#schema/vorlane/moment/v1/processing_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import {
  StreamMomentRequestSchema,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { expectRevision } from '../core/etags.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import { read, reply } from '../core/messages.ts';
import { asOwner, ownerForReading } from '../projects/momentAccess.ts';
import { momentOfRun } from './momentOf.ts';
import { speakerReviewOf } from '../speakerReviews.ts';
import { hasLostDevice, isStillRecording } from './recordingDevice.ts';

const lookAgainMs = 500;
/**
 * While a client waits for a recording, it gets an event this often. Without events, it would assume that the
 * connection is lost.
 */
const stillWaitingMs = 10_000;

type Event = MessageInitShape<typeof StreamMomentResponseSchema>['event'];

const waitsForRecording: Event = {
  case: 'progress',
  value: { stage: MomentProcessingStage.FETCHING_INPUT, detail: RunProgressDetail.WAITING },
};

/** Sent while the device is recording. */
const goesOn: Event = { case: 'progress', value: {} };

/** Starts the processing of moments, and sends its progress and result as events. */
export const processing: Controller = (context) => {
  const { state, collections, processor } = context;
  const idOf = ({ uid, params }: ApiRequest) => collections.moments.get(uid, params.id!).moment!.id;

  /**
   * Returns the state of a run as a job with the same id. The job is completed as soon as there is a transcript that
   * can be summarized.
   */
  function jobOf({ runId, status, progress, error, startedAt, finishedAt }: Run) {
    const stage: MomentProcessingStage = Number(progress?.stage ?? 0);
    const moment = momentOfRun(context, runId);
    const hasTranscript =
      status === RunStatus.COMPLETED || stage >= MomentProcessingStage.SUMMARIZING;
    const { RUNNING, COMPLETED, FAILED } = MomentProcessingJobStatus;
    return {
      jobId: runId,
      momentId: moment?.id,
      summaryRunId: runId,
      status: status === RunStatus.FAILED ? FAILED : hasTranscript ? COMPLETED : RUNNING,
      stage,
      error,
      createdAt: startedAt,
      finishedAt,
    };
  }

  const getJob = ({ uid, params }: ApiRequest) =>
    reply(MomentProcessingJobSchema, jobOf(collections.runs.get(uid, params.job!)));

  function start(call: ApiRequest) {
    const { summaryOptions } = read(ProcessMomentRequestSchema, call);
    const run = processor.begin(call.uid, idOf(call), summaryOptions?.detailLevel);
    const job = jobOf(run);
    return reply(StartMomentProcessingJobResponseSchema, { job, idempotency: {} });
  }

  function regenerate(call: ApiRequest) {
    const request = read(RegenerateMomentSummaryRequestSchema, call);
    const { summaryOptions, expectedTranscriptRevision } = request;
    const id = idOf(call);
    const transcript = collections.transcripts.get(call.uid, id);
    expectRevision(transcript, expectedTranscriptRevision, 'MOMENT_TRANSCRIPT_CONFLICT');
    return reply(RunSchema, processor.begin(call.uid, id, summaryOptions?.detailLevel, true));
  }

  function send(
    socket: WebSocket,
    { moment }: MomentDetailMessage,
    sequence: bigint,
    event: Event,
  ) {
    sendSocketMessage(socket, StreamMomentResponseSchema, {
      momentId: moment!.id,
      sequence,
      createdAt: timestampNow(),
      runId: moment!.summaryRunId,
      generation: moment!.processingGeneration,
      event,
    });
  }

  /** Whether the sound of a moment is still on a lost device, which may come back days later. */
  function isOnLostDevice(uid: number, { status, summaryRunId }: MomentMessage) {
    const isListening = isStillRecording(context, uid, summaryRunId);
    return (
      status === MomentStatus.PENDING && (!isListening || hasLostDevice(context, uid, summaryRunId))
    );
  }

  /** Sends the progress of the processing and then its result. If the processing has not begun yet, waits for it. */
  async function followProcessing(socket: WebSocket, call: ApiRequest, afterSequence: bigint) {
    const ownerCall = asOwner(context, call);
    const { uid } = ownerCall;
    const id = idOf(ownerCall);
    /** Returns the moment, or throws if a colleague has lost access to it since the stream was opened. */
    const readMoment = () =>
      collections.moments.get(ownerForReading(context, call.uid, String(id)), id);
    let lastNotice = { isLost: false, at: -Infinity };
    while (socket.readyState === socket.OPEN) {
      const log = processor.progressOf(id);
      const waiting = readMoment();
      const { status } = waiting.moment!;
      if (log) {
        for await (const { sequence, ...value } of log.follow()) {
          const detail = readMoment();
          if (sequence > afterSequence) send(socket, detail, sequence, { case: 'progress', value });
        }
      } else if (status === MomentStatus.DONE || status === MomentStatus.FAILED) {
        sendResult(socket, ownerCall, waiting);
        socket.close(1000);
      } else {
        const isLost = isOnLostDevice(uid, waiting.moment!);
        const at = performance.now();
        const isNews = isLost !== lastNotice.isLost || at - lastNotice.at >= stillWaitingMs;
        if (isNews && status === MomentStatus.PENDING) {
          const event = isLost ? waitsForRecording : goesOn;
          send(socket, waiting, BigInt(state.nextId('moment_event')), event);
          lastNotice = { isLost, at };
        }
        await wait(lookAgainMs);
      }
    }
  }

  function sendResult(socket: WebSocket, { uid, grant }: ApiRequest, detail: MomentDetailMessage) {
    const { id, status, processingError: error } = detail.moment!;
    const sendNext = (event: Event) =>
      send(socket, detail, BigInt(state.nextId('moment_event')), event);
    if (status === MomentStatus.FAILED) return sendNext({ case: 'failed', value: { error } });
    // A colleague loads the moment again, because `detail` contains parts that only the owner may see.
    if (grant) return sendNext({ case: 'completed', value: {} });
    const speakerReview = speakerReviewOf(collections, uid, id);
    if (speakerReview) sendNext({ case: 'speakerReviewReady', value: speakerReview });
    sendNext({ case: 'completed', value: { detail, speakerReview } });
  }

  const open = (socket: WebSocket, call: ApiRequest) =>
    onSocketMessage(socket, StreamMomentRequestSchema, ({ afterSequence }) =>
      followProcessing(socket, call, afterSequence),
    );

  return {
    calls: [
      ['POST', '/moments/{id}/processing-jobs', 'user', start],
      ['GET', '/moment-processing-jobs/{job}', 'user', getJob],
      ['POST', '/moments/{id}:regenerate', 'user', regenerate],
    ],
    streams: [['/ws/moments/{id}/stream', 'vorlane.v1.moment-stream', 'user', open]],
  };
};
