import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Store } from '../store.ts';
import { recordingOf } from './broadcasts.ts';

const lookEveryMs = 200;

/** The recording of a broadcast. One that has just been opened has none yet: its listeners wait for it. */
export async function recordingInTime(
  store: Store,
  socket: WebSocket,
  { broadcastId, live }: ConferenceBroadcast,
) {
  const { broadcasts } = store.shelves;
  const isAwaited = () =>
    live &&
    socket.readyState === WebSocket.OPEN &&
    !store.state.isClosed &&
    broadcasts.find(broadcasts.ownerOf(broadcastId) ?? 0, broadcastId)?.live === true;
  const find = () => recordingOf(store, { broadcastId });
  while (!find() && isAwaited()) await wait(lookEveryMs, undefined, { ref: false });
  return find();
}
