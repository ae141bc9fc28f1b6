import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  type SharedRecordingLiveEvent,
  SharedRecordingLiveEventSchema,
  SharedRecordingState,
  StreamShareLiveEventsRequestSchema,
} from '#schema/vorlane/sharing/v1/live_pb.ts';
import { path } from '#transport/calls/apiCall.ts';
import { followStream, StreamDisconnected } from '#transport/streams/resumableStream.ts';
import { openPublicStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { eventOrder } from './eventOrder.ts';

/**
 * Why the stream ended: the link no longer works (`ended`), the finished summary is ready (`completed`), the recording
 * failed or was cancelled (`closed`), or the service doesn't allow another connection (`refused`).
 */
export type ShareLiveEnd = 'ended' | 'completed' | 'closed' | 'refused';

interface ShareLiveStream {
  token: string;
  signal: AbortSignal;
  /**
   * Called after each disconnect, because the client may have missed the last event. Returns how the share has ended,
   * or undefined if it hasn't.
   */
  recover: () => Promise<'ended' | 'completed' | undefined>;
  onConnecting: () => void;
  onEvent: (event: SharedRecordingLiveEvent) => void;
}

const hasFailed = (state: SharedRecordingState): boolean =>
  state === SharedRecordingState.FAILED || state === SharedRecordingState.CANCELLED;

function endOf({ event }: SharedRecordingLiveEvent): ShareLiveEnd | undefined {
  if (event.case === 'accessEnded') return 'ended';
  if (event.case === 'finalReady') return 'completed';
  const state = event.case === 'snapshot' ? event.value.state : event.value;
  const hasState = event.case === 'snapshot' || event.case === 'stateChanged';
  return hasState && hasFailed(state as SharedRecordingState) ? 'closed' : undefined;
}

/**
 * Receives the events of a shared recording until it ends, and reconnects when the connection is lost. Throws if an
 * event is invalid.
 */
export async function followShareLiveEvents({
  token,
  signal,
  recover,
  onConnecting,
  onEvent,
}: ShareLiveStream): Promise<ShareLiveEnd> {
  let isNext = eventOrder();
  try {
    return await followStream<SharedRecordingLiveEvent, ShareLiveEnd>({
      name: 'Shared recording',
      // Retry without a limit, so that the page continues even after a long time without a network.
      endless: true,
      signal,
      open() {
        onConnecting();
        isNext = eventOrder();
        return openPublicStream(
          path`/ws/shares/${token}/events`,
          streamSubprotocols.shareLiveEvents,
        );
      },
      openingFrame: () =>
        toBinary(
          StreamShareLiveEventsRequestSchema,
          create(StreamShareLiveEventsRequestSchema, { token }),
        ),
      read: (frame) => fromBinary(SharedRecordingLiveEventSchema, frame),
      // `eventOrder` checks the order instead, because the service may begin to count again within a connection.
      sequenceOf: () => undefined,
      receive(event) {
        if (!isNext(event)) return undefined;
        onEvent(event);
        return endOf(event);
      },
      async recover() {
        const end = await recover().catch(() => undefined);
        return end && { end };
      },
    });
  } catch (failure) {
    if (failure instanceof StreamDisconnected) return 'refused';
    throw failure;
  }
}
