import type { WebSocket } from 'ws';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { EventLog } from '../core/eventLog.ts';
import { leaving, sendSocketMessage } from '../core/socketMessages.ts';

/** Sends the events of a run that come after the given number, until the run ends. */
export async function followRun(
  socket: WebSocket,
  log: EventLog<RunEvent>,
  afterSequence: bigint,
): Promise<void> {
  if (afterSequence > log.last) {
    socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    return;
  }
  for await (const event of log.follow(Number(afterSequence), leaving(socket)))
    sendSocketMessage(socket, RunEventSchema, event);
  socket.close(1000);
}
