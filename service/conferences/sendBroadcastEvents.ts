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
  const place = events.findLastIndex(({ event }) => event.case === 'asrFinal');
  if (place < 0 || events.some(({ event }) => event.case === 'liveSummary')) return events;
  const { runId, createdAt, sequence } = events[place]!;
  const event = { case: 'liveSummary' as const, value: liveSummary(linesIn(events)) };
  const summary = create(RunEventSchema, { runId, createdAt, sequence: sequence + 1n, event });
  return events.toSpliced(place + 1, 0, summary);
}

/**
 * Returns the public events of all recordings of a broadcast. Their numbers continue from one recording to the next.
 */
function publicEventsOf(store: Store, broadcast: BroadcastRef) {
  const events: RunEvent[] = [];
  let last = 0;
  let lastBegin = 0;
  for (const { runId, left } of stretchesOf(store, broadcast)) {
    const log = store.runEvents.of(runId);
    const end = Math.min(left?.events ?? Infinity, log.last);
    lastBegin = last;
    const publicEvents = log.events.filter(({ sequence }) => sequence <= end);
    for (const event of left ? withSummary(publicEvents) : publicEvents)
      events.push({ ...event, sequence: BigInt(last) + event.sequence });
    last += end;
  }
  return { events, last, lastBegin };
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
  let sentUntil = Number(afterSequence);
  while (socket.readyState === WebSocket.OPEN && !store.state.isClosed) {
    const isOver = !isLive();
    const { events, last, lastBegin } = publicEventsOf(store, { broadcastId });
    if (sentUntil > last) return socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    sentUntil ||= lastBegin;
    for (const event of events.filter(({ sequence }) => sequence > sentUntil))
      if (!event.event.case?.startsWith('session'))
        sendSocketMessage(socket, RunEventSchema, redactForGuests(RunEventSchema, event));
    sentUntil = last;
    if (isOver) {
      // If the events of an earlier broadcast were deleted, `last` is 0. The stream is then closed without any event.
      const end = { case: 'sessionCompleted' as const, value: {} };
      const about = { sequence: BigInt(last + 1), createdAt: timestampNow(), event: end };
      if (last > 0) sendSocketMessage(socket, RunEventSchema, create(RunEventSchema, about));
      return socket.close(1000);
    }
    await wait(lookEveryMs, undefined, { ref: false });
  }
}
