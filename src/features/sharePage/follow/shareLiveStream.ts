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
 * Why the stream ended: the finished summary can be loaded (`finalReady`), the service doesn't allow another connection
 * (`refused`), or there is nothing left to follow (`over`).
 */
type ShareLiveEnd = 'finalReady' | 'refused' | 'over';

interface ShareLiveStream {
  token: string;
  signal: AbortSignal;
  /**
   * Called after each disconnect, because the client may have missed the last event. Returns whether there is nothing
   * left to follow.
   */
  onDisconnect: () => Promise<boolean>;
  onConnecting: () => void;
  onEvent: (event: SharedRecordingLiveEvent) => void;
}

const endIn = (state: SharedRecordingState): ShareLiveEnd | undefined =>
  state === SharedRecordingState.FAILED || state === SharedRecordingState.CANCELLED
    ? 'over'
    : undefined;

function endOf({ event }: SharedRecordingLiveEvent): ShareLiveEnd | undefined {
  if (event.case === 'finalReady') return 'finalReady';
  if (event.case === 'snapshot') return endIn(event.value.state);
  if (event.case === 'stateChanged') return endIn(event.value);
  return event.case === 'accessEnded' ? 'over' : undefined;
}

/**
 * Receives the events of a shared recording until it ends, and reconnects when the connection is lost. Throws if an
 * event is invalid.
 */
export async function followShareLiveEvents({
  token,
  signal,
  onDisconnect,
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
        const isOver = await onDisconnect().catch(() => false);
        return isOver ? { end: 'over' } : undefined;
      },
    });
  } catch (failure) {
    if (failure instanceof StreamDisconnected) return 'refused';
    throw failure;
  }
}
