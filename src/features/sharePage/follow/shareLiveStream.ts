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

/** The link has ended; the final results are there; the recording came to nothing; the service will not go on. */
export type ShareLiveEnd = 'ended' | 'completed' | 'closed' | 'refused';

interface ShareLiveStream {
  token: string;
  signal: AbortSignal;
  /** Asked after every lost connection: the share may have come to its end meanwhile. */
  recover: () => Promise<'ended' | 'completed' | undefined>;
  onConnecting: () => void;
  onEvent: (event: SharedRecordingLiveEvent) => void;
}

const isHopeless = (state: SharedRecordingState): boolean =>
  state === SharedRecordingState.FAILED || state === SharedRecordingState.CANCELLED;

function endOf({ event }: SharedRecordingLiveEvent): ShareLiveEnd | undefined {
  if (event.case === 'accessEnded') return 'ended';
  if (event.case === 'finalReady') return 'completed';
  const state = event.case === 'snapshot' ? event.value.state : event.value;
  const tellsState = event.case === 'snapshot' || event.case === 'stateChanged';
  return tellsState && isHopeless(state as SharedRecordingState) ? 'closed' : undefined;
}

/** Follows a shared recording for as long as it runs. Fails when the service says what cannot be understood. */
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
      // Whoever comes out of a tunnel finds the recording going on.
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
      // A stream may begin anew, and its count with it.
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
