import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { fromBinary } from '#schema/runtime.ts';
import { followStream, StreamDisconnected } from '#transport/streams/resumableStream.ts';

export type RunEnd = 'completed' | 'failed' | 'cancelled';

/** The sequence number after which the stream continues, or how the run has ended. */
export interface RecoveredEvents {
  sequence: bigint;
  end?: RunEnd;
}

interface RecordingEventStream {
  openSocket: () => WebSocket | Promise<WebSocket>;
  /** Returns the first message of each connection, which requests the events after `cursor`. */
  openingFrame: (cursor: bigint) => Uint8Array<ArrayBuffer>;
  /** Called once for each event, in order. */
  onEvent: (event: RunEvent) => void;
  /** The expected run. An event of any other run is an error. */
  runId?: string;
  /** Loads the current state if the service no longer stores the events after the cursor. */
  recover?: () => Promise<RecoveredEvents>;
  /**
   * Called with `true` when a lost connection could not be opened again at once, and with `false` whenever a connection
   * opens.
   */
  onConnection?: (isLost: boolean) => void;
  /** Time without any event after which a connection counts as lost. */
  silenceLimitMs?: number;
  signal?: AbortSignal;
  afterSequence?: bigint;
}

export type RecordingEventOptions = Omit<RecordingEventStream, 'openSocket' | 'openingFrame'>;

const ends: Partial<Record<NonNullable<RunEvent['event']['case']>, RunEnd>> = {
  sessionCompleted: 'completed',
  sessionFailed: 'failed',
  sessionCancelled: 'cancelled',
};

/** Whether the service has closed the connection because it no longer has the events after the cursor. */
function isCursorLost({ code, reason }: StreamDisconnected): boolean {
  try {
    return code === 1008 && JSON.parse(reason)?.code === 'OUT_OF_RANGE';
  } catch {
    return false;
  }
}

/**
 * Follows a recording until it ends, and reconnects if necessary. Returns "exhausted" if the service closes the
 * connection before the end.
 */
export async function streamRealtimeRecordingEvents({
  openSocket,
  openingFrame,
  onEvent,
  runId,
  recover,
  onConnection,
  silenceLimitMs,
  signal,
  afterSequence,
}: RecordingEventStream): Promise<RunEnd | 'exhausted'> {
  let isConnected = true;
  async function open(): Promise<WebSocket> {
    const socket = await openSocket();
    socket.addEventListener('open', () => {
      isConnected = true;
      onConnection?.(false);
    });
    return socket;
  }

  try {
    return await followStream<RunEvent, RunEnd>({
      name: 'realtime recording stream',
      open,
      endless: true,
      openingFrame,
      read(frame) {
        const event = fromBinary(RunEventSchema, frame);
        if (runId !== undefined && event.runId !== runId)
          throw new Error('Realtime recording event belongs to another run');
        return event;
      },
      sequenceOf: ({ sequence }) => sequence,
      receive(message) {
        onEvent(message);
        return message.event.case && ends[message.event.case];
      },
      async recover(disconnect) {
        if (!isConnected) onConnection?.(true);
        isConnected = false;
        if (!recover || !isCursorLost(disconnect)) return undefined;
        const { sequence, end } = await recover();
        return end ? { end } : { afterSequence: sequence };
      },
      afterSequence,
      silenceLimitMs,
      signal,
    });
  } catch (failure) {
    if (failure instanceof StreamDisconnected) return 'exhausted';
    throw failure;
  }
}
