import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf, takeOffAir } from './broadcastRecording.ts';
import { endPicture } from './liveMedia.ts';
import { heardUntil } from './stretches.ts';

/** A talk may begin so much earlier than planned, and whoever has followed it reads it afterwards. */
const earliestMs = 2 * 60 * 60_000;

/** Nobody waits for more of it. Ended again, as after a lost answer, it stays what it was. */
export function endBroadcast(
  store: Store,
  owner: number,
  broadcast: ConferenceBroadcast,
): ConferenceBroadcast {
  const { broadcasts, sessions } = store.collections;
  const ended = broadcast.endedAt
    ? broadcast
    : { ...broadcast, live: false, resumable: false, endedAt: timestampNow() };
  broadcasts.put(owner, broadcast.broadcastId, ended);
  const { startsAt } = sessions.get(owner, broadcast.sessionId);
  // Whoever ends in the morning what was left open in the evening has not held the talk.
  const { stretches = [] } = broadcastRecordingOf(store, broadcast) ?? {};
  const lastMs = Math.max(
    timestampMs(broadcast.startedAt!),
    ...stretches.map((stretch) => heardUntil(store, stretch)),
  );
  const isRehearsal = lastMs < timestampMs(startsAt!) - earliestMs;
  takeOffAir(store, broadcast, broadcast.endedAt ? {} : { isRehearsal });
  endPicture(store, broadcast);
  return ended;
}

/** Ends those that somebody sends whose account is deleted, for colleagues too. */
export function endSending(store: Store, uid: number, broadcasts: ConferenceBroadcast[]) {
  for (const broadcast of broadcasts) {
    const sender = broadcastRecordingOf(store, broadcast)?.stretches.at(-1)?.uid;
    const owner = store.collections.broadcasts.ownerOf(broadcast.broadcastId);
    if (broadcast.live && sender === uid) endBroadcast(store, owner!, broadcast);
  }
}
