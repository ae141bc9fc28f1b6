import { setTimeout as wait } from 'node:timers/promises';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { WebSocket } from 'ws';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { create } from '#schema/runtime.ts';
import { sendSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { broadcastRecordingOf } from './broadcasts.ts';

const lookEveryMs = 200;

/** What happened on the air, stretch by stretch, each with the count of events that came before it. */
function toldIn(store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) {
  let count = 0;
  const stretches = (broadcastRecordingOf(store, broadcast)?.stretches ?? []).map(
    ({ runId, left }) => {
      const { events } = store.runEvents.of(runId);
      const before = count;
      count += Math.min(left?.events ?? Infinity, events.length);
      return { events, before };
    },
  );
  const eventAt = (place: number): RunEvent => {
    const { events, before } = stretches.findLast((stretch) => stretch.before <= place)!;
    return events[place - before]!;
  };
  return { count, eventAt, lastBegin: stretches.at(-1)?.before ?? 0 };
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
  let place = Number(afterSequence);
  while (socket.readyState === WebSocket.OPEN && !store.state.isClosed) {
    const isOver = !isLive();
    const { count, eventAt, lastBegin } = toldIn(store, { broadcastId });
    if (place > count) return socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    for (place ||= lastBegin; place < count; place += 1) {
      const event = eventAt(place);
      if (event.event.case?.startsWith('session')) continue;
      sendSocketMessage(
        socket,
        RunEventSchema,
        redactForGuests(RunEventSchema, { ...event, sequence: BigInt(place + 1) }),
      );
    }
    if (isOver) {
      // Of a broadcast that is over, only the last one still has its events.
      const end = { case: 'sessionCompleted' as const, value: {} };
      const about = { sequence: BigInt(count + 1), createdAt: timestampNow(), event: end };
      if (count > 0) sendSocketMessage(socket, RunEventSchema, create(RunEventSchema, about));
      return socket.close(1000);
    }
    await wait(lookEveryMs, undefined, { ref: false });
  }
}
