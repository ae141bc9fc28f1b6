import { setTimeout as wait } from 'node:timers/promises';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { WebSocket } from 'ws';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { create } from '#schema/runtime.ts';
import { sendSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import { liveSummary } from '../summary/liveSummary.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { linesIn } from '../summary/runEvents.ts';
import { type BroadcastRef, stretchesOf } from './broadcastRecording.ts';

const lookEveryMs = 200;

/**
 * Adds a live summary to public events that have none. The log keeps only the latest summary, which may contain words
 * that were said off the air.
 */
function withSummary(events: RunEvent[]): RunEvent[] {
  const index = events.findLastIndex(({ event }) => event.case === 'asrFinal');
  if (index < 0 || events.some(({ event }) => event.case === 'liveSummary')) return events;
  const { runId, createdAt, sequence } = events[index]!;
  const event = { case: 'liveSummary' as const, value: liveSummary(linesIn(events)) };
  const summary = create(RunEventSchema, { runId, createdAt, sequence: sequence + 1n, event });
  return events.toSpliced(index + 1, 0, summary);
}

interface PublicEvents {
  events: RunEvent[];
  /** The number of the last event. */
  lastSequence: number;
  /** The number of the last event before the current recording. */
  lastEarlierSequence: number;
}

/**
 * Returns the public events of all recordings of a broadcast. Their numbers continue from one recording to the next.
 */
function publicEventsOf(store: Store, broadcast: BroadcastRef): PublicEvents {
  const events: RunEvent[] = [];
  let lastSequence = 0;
  let lastEarlierSequence = 0;
  for (const { runId, left } of stretchesOf(store, broadcast)) {
    const log = store.runEvents.of(runId);
    const lastPublic = Math.min(left?.events ?? Infinity, log.last);
    const publicEvents = log.events.filter(({ sequence }) => sequence <= lastPublic);
    lastEarlierSequence = lastSequence;
    for (const event of left ? withSummary(publicEvents) : publicEvents)
      events.push({ ...event, sequence: BigInt(lastEarlierSequence) + event.sequence });
    lastSequence += lastPublic;
  }
  return { events, lastSequence, lastEarlierSequence };
}

/**
 * Tells the client that the broadcast has ended, and closes the connection. If the events of an earlier broadcast were
 * deleted, the connection is closed without any event.
 */
function sendEnd(socket: WebSocket, lastSequence: number): void {
  const event = { case: 'sessionCompleted' as const, value: {} };
  const fields = { sequence: BigInt(lastSequence + 1), createdAt: timestampNow(), event };
  if (lastSequence > 0) sendSocketMessage(socket, RunEventSchema, create(RunEventSchema, fields));
  socket.close(1000);
}

/**
 * Sends the events after `afterSequence` to a client, until the broadcast has ended. If `afterSequence` is 0, begins
 * with the current recording.
 */
export async function sendBroadcastEvents(
  store: Store,
  socket: WebSocket,
  { broadcastId }: BroadcastRef,
  afterSequence: bigint,
  /** Whether the broadcast is still live. Throws if the client may no longer see it. */
  isLive: () => boolean,
): Promise<void> {
  let sentSequence = Number(afterSequence);
  while (socket.readyState === WebSocket.OPEN && !store.state.isClosed) {
    // Check this before reading the events, so that the last events are sent, too.
    const isOver = !isLive();
    const { events, lastSequence, lastEarlierSequence } = publicEventsOf(store, { broadcastId });
    if (sentSequence > lastSequence)
      return socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    sentSequence ||= lastEarlierSequence;
    for (const event of events.filter(({ sequence }) => sequence > sentSequence))
      if (!event.event.case?.startsWith('session'))
        sendSocketMessage(socket, RunEventSchema, redactForGuests(RunEventSchema, event));
    sentSequence = lastSequence;
    if (isOver) return sendEnd(socket, lastSequence);
    await wait(lookEveryMs, undefined, { ref: false });
  }
}
