import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { RunProgressDetail } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { type MomentDetailMessage, MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import {
  StreamMomentRequestSchema,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import type { ServiceContext } from '../controller.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import { asOwner, ownerForReading } from '../projects/momentAccess.ts';
import { speakerReviewOf } from '../speakerReviews.ts';
import { hasLostDevice, isStillRecording } from './recordingDevice.ts';

/** How often the service checks whether the processing has begun. */
const checkMs = 500;
/**
 * While a client waits for a recording, it gets an event this often. Without events, it would assume that the
 * connection is lost.
 */
const stillWaitingMs = 10_000;

type Event = MessageInitShape<typeof StreamMomentResponseSchema>['event'];

/** Sent while the sound of a moment is still on a lost device, which may come back days later. */
const waitsForDevice: Event = {
  case: 'progress',
  value: { stage: MomentProcessingStage.FETCHING_INPUT, detail: RunProgressDetail.WAITING },
};

/** Sent while the device is recording. */
const isRecording: Event = { case: 'progress', value: {} };

/** Sends the progress of a moment's processing and then its result, as soon as the client requests them. */
export const followProcessing =
  (context: ServiceContext) =>
  (socket: WebSocket, call: ApiRequest): void =>
    onSocketMessage(socket, StreamMomentRequestSchema, ({ afterSequence }) =>
      new ProcessingStream(context, socket, call).send(afterSequence),
    );

/** The events about one moment for one client. */
class ProcessingStream {
  readonly #ownerCall;
  readonly #id;
  #lastWaitingEvent?: Event;
  #lastWaitingEventAt = -Infinity;

  constructor(
    private readonly context: ServiceContext,
    private readonly socket: WebSocket,
    private readonly call: ApiRequest,
  ) {
    this.#ownerCall = asOwner(context, call);
    const { uid, params } = this.#ownerCall;
    this.#id = context.collections.moments.get(uid, params.id!).moment!.id;
  }

  async send(afterSequence: bigint) {
    while (this.socket.readyState === this.socket.OPEN) {
      const log = this.context.processor.progressOf(this.#id);
      const detail = this.#read();
      const { status } = detail.moment!;
      if (log) {
        for await (const { sequence, ...value } of log.follow()) {
          const latest = this.#read();
          if (sequence > afterSequence)
            this.#sendEvent(latest, { case: 'progress', value }, sequence);
        }
      } else if (status === MomentStatus.DONE || status === MomentStatus.FAILED) {
        this.#sendResult(detail);
        this.socket.close(1000);
      } else {
        if (status === MomentStatus.PENDING) this.#sendWaiting(detail);
        await wait(checkMs);
      }
    }
  }

  /** Returns the moment, or throws if a colleague has lost access to it since the stream was opened. */
  #read() {
    const owner = ownerForReading(this.context, this.call.uid, String(this.#id));
    return this.context.collections.moments.get(owner, this.#id);
  }

  /** Sends what the processing waits for, if this has changed or was sent some time ago. */
  #sendWaiting(detail: MomentDetailMessage) {
    const { uid } = this.#ownerCall;
    const isOnLostDevice =
      !isStillRecording(this.context, uid, this.#id) || hasLostDevice(this.context, uid, this.#id);
    const event = isOnLostDevice ? waitsForDevice : isRecording;
    const now = performance.now();
    if (event === this.#lastWaitingEvent && now - this.#lastWaitingEventAt < stillWaitingMs) return;
    this.#sendEvent(detail, event);
    this.#lastWaitingEvent = event;
    this.#lastWaitingEventAt = now;
  }

  #sendResult(detail: MomentDetailMessage) {
    const { uid, grant } = this.#ownerCall;
    const { id, status, processingError: error } = detail.moment!;
    if (status === MomentStatus.FAILED)
      return this.#sendEvent(detail, { case: 'failed', value: { error } });
    // A colleague loads the moment again, because `detail` contains parts that only the owner may see.
    if (grant) return this.#sendEvent(detail, { case: 'completed', value: {} });
    const speakerReview = speakerReviewOf(this.context.collections, uid, id);
    if (speakerReview)
      this.#sendEvent(detail, { case: 'speakerReviewReady', value: speakerReview });
    this.#sendEvent(detail, { case: 'completed', value: { detail, speakerReview } });
  }

  #sendEvent(
    { moment }: MomentDetailMessage,
    event: Event,
    sequence = BigInt(this.context.state.nextId('moment_event')),
  ) {
    sendSocketMessage(this.socket, StreamMomentResponseSchema, {
      momentId: moment!.id,
      sequence,
      createdAt: timestampNow(),
      runId: moment!.summaryRunId,
      generation: moment!.processingGeneration,
      event,
    });
  }
}
