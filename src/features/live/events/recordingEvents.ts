import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { fromBinary } from '#schema/runtime.ts';
import { followStream, StreamDisconnected } from '#transport/streams/resumableStream.ts';

/** How a run ended. */
export type RunEnd = 'completed' | 'failed' | 'cancelled';

/** From where to go on, or how the run ended meanwhile. */
export interface RecoveredEvents {
  sequence: bigint;
  end?: RunEnd;
}

interface RecordingEventStream {
  /** Opens the websocket of a new connection. */
  openSocket: () => WebSocket | Promise<WebSocket>;
  /** The first frame of every connection: it asks for what comes after the cursor. */
  openingFrame: (cursor: bigint) => Uint8Array<ArrayBuffer>;
  /** Takes each event once, in order. */
  onEvent: (event: RunEvent) => void;
  /** Refuses the events of any other run. */
  runId?: string;
  /** Rebuilds what the caller knows, once the service no longer has what comes after the cursor. */
  recover?: () => Promise<RecoveredEvents>;
  /** Tells that a connection was lost and the next one was not opened either, and that there is one again. */
  onConnection?: (isLost: boolean) => void;
  /** A connection that brings nothing for so many milliseconds counts as lost. */
  silenceLimit?: number;
  signal?: AbortSignal;
  afterSequence?: bigint;
}

export type RecordingEventOptions = Omit<RecordingEventStream, 'openSocket' | 'openingFrame'>;

const ends: Partial<Record<NonNullable<RunEvent['event']['case']>, RunEnd>> = {
  sessionCompleted: 'completed',
  sessionFailed: 'failed',
  sessionCancelled: 'cancelled',
};

/** Whether the service refused to go on from the cursor. */
function isCursorLost({ code, reason }: StreamDisconnected): boolean {
  try {
    return code === 1008 && JSON.parse(reason)?.code === 'OUT_OF_RANGE';
  } catch {
    return false;
  }
}

/**
 * Follows a recording to its end, however long the service cannot be reached. Returns "exhausted" where the service hangs
 * up before.
 */
export async function streamRealtimeRecordingEvents({
  openSocket,
  openingFrame,
  onEvent,
  runId,
  recover,
  onConnection,
  silenceLimit,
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
      silenceLimit,
      signal,
    });
  } catch (failure) {
    if (failure instanceof StreamDisconnected) return 'exhausted';
    throw failure;
  }
}
