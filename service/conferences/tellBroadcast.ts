import { setTimeout as wait } from 'node:timers/promises';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { WebSocket } from 'ws';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { create } from '#schema/runtime.ts';
import { sendSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import { liveSummary } from '../summary/liveSummary.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { linesIn } from '../summary/runEvents.ts';
import { broadcastRecordingOf } from './broadcastRecording.ts';

const lookEveryMs = 200;

/** With the live summary as it stood after those events. The one that is kept may hold what came later. */
function withSummary(events: RunEvent[]): RunEvent[] {
  const place = events.findLastIndex(({ event }) => event.case === 'asrFinal');
  if (place < 0 || events.some(({ event }) => event.case === 'liveSummary')) return events;
  const { runId, createdAt, sequence } = events[place]!;
  const event = { case: 'liveSummary' as const, value: liveSummary(linesIn(events)) };
  const summary = create(RunEventSchema, { runId, createdAt, sequence: sequence + 1n, event });
  return events.toSpliced(place + 1, 0, summary);
}

/** What happened on the air, stretch by stretch, numbered from its first event on. */
function toldIn(store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) {
  const told: RunEvent[] = [];
  let last = 0;
  let lastBegin = 0;
  for (const { runId, left } of broadcastRecordingOf(store, broadcast)?.stretches ?? []) {
    const log = store.runEvents.of(runId);
    const end = Math.min(left?.events ?? Infinity, log.last);
    lastBegin = last;
    const aired = log.events.filter(({ sequence }) => sequence <= end);
    for (const event of left ? withSummary(aired) : aired)
      told.push({ ...event, sequence: BigInt(last) + event.sequence });
    last += end;
  }
  return { told, last, lastBegin };
}

/**
 * Tells what is said in a broadcast, from where the listener says that they know it, or from the beginning of the
 * recording that is on the air. Recordings end; a broadcast waits for the next one until somebody ends it.
 */
export async function tellBroadcast(
  store: Store,
  socket: WebSocket,
  { broadcastId }: Pick<ConferenceBroadcast, 'broadcastId'>,
  afterSequence: bigint,
  /** Whether it is on the air still. Fails where nobody may hear it any more. */
  isLive: () => boolean,
): Promise<void> {
  let heard = Number(afterSequence);
  while (socket.readyState === WebSocket.OPEN && !store.state.isClosed) {
    const isOver = !isLive();
    const { told, last, lastBegin } = toldIn(store, { broadcastId });
    if (heard > last) return socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    heard ||= lastBegin;
    for (const event of told.filter(({ sequence }) => sequence > heard))
      if (!event.event.case?.startsWith('session'))
        sendSocketMessage(socket, RunEventSchema, redactForGuests(RunEventSchema, event));
    heard = last;
    if (isOver) {
      // Of a broadcast that is over, only the last one still has its events.
      const end = { case: 'sessionCompleted' as const, value: {} };
      const about = { sequence: BigInt(last + 1), createdAt: timestampNow(), event: end };
      if (last > 0) sendSocketMessage(socket, RunEventSchema, create(RunEventSchema, about));
      return socket.close(1000);
    }
    await wait(lookEveryMs, undefined, { ref: false });
  }
}
