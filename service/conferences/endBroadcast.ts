import { type Timestamp, timestampDate, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { sessionEnd } from '#models/conferences/target.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
import { type Stretch, stretchesOf } from './broadcastRecording.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { endPicture } from './liveMedia.ts';
import { endPublicPart } from './onAir.ts';

/** Returns when somebody last spoke on the air, in milliseconds since the epoch, or 0 if nobody did. */
function lastSpeechMs({ runEvents }: Store, { runId, left }: Stretch): number {
  const heard = runEvents
    .of(runId)
    .events.filter(({ event }) => event.case?.startsWith('asr'))
    .filter(({ sequence }) => sequence <= (left?.events ?? Infinity));
  const isPartial = (index: number) => heard[index]?.event.case === 'asrPartial';
  // If a device goes to sleep in the middle of a line, the line is completed much later. So use the time of the partial
  // line.
  const last = heard.findLast((_, index) => isPartial(index) || !isPartial(index - 1));
  return last ? timestampMs(last.createdAt!) : 0;
}

/**
 * Returns when somebody last spoke in a broadcast, in milliseconds since the epoch. If nobody has spoken, returns when
 * the broadcast began.
 */
export function lastHeardMs(store: Store, broadcast: ConferenceBroadcast): number {
  const heard = stretchesOf(store, broadcast).map((stretch) => lastSpeechMs(store, stretch));
  return Math.max(timestampMs(broadcast.startedAt!), ...heard);
}

/**
 * Ends a broadcast for its audience. If nobody spoke after the planned start of the session, the broadcast was a
 * rehearsal. A repeated request changes nothing.
 */
export function endBroadcast(
  store: Store,
  owner: number,
  broadcast: ConferenceBroadcast,
): ConferenceBroadcast {
  if (broadcast.endedAt) return broadcast;
  const { broadcasts, sessions } = store.collections;
  const { broadcastId, sessionId } = broadcast;
  const lastMs = lastHeardMs(store, broadcast);
  const isRehearsal = lastMs < timestampMs(sessions.get(owner, sessionId).startsAt!);
  const ended = { ...broadcast, live: false, resumable: false, endedAt: timestampNow() };
  endPicture(store, broadcast);
  return store.state.transact(() => {
    endPublicPart(store, broadcast, { rehearsedUntil: isRehearsal ? lastMs : undefined });
    return broadcasts.put(owner, broadcastId, ended);
  });
}

const isoOf = (time?: Timestamp) => time && timestampDate(time).toISOString();

const hourMs = 60 * 60_000;
/** How long before its planned start a session may be on the air without a word, for example since the rehearsal. */
const preparationMs = 12 * hourMs;

/** Whether the planned time of a session, or the preparation for it, is now. */
function isPlannedNow({ startsAt, endsAt }: ConferenceSession): boolean {
  const endMs = sessionEnd({ starts_at: isoOf(startsAt), ends_at: isoOf(endsAt) });
  return timestampMs(startsAt!) - preparationMs <= Date.now() && Date.now() <= endMs;
}

const forgottenAfterMs = 3 * hourMs;

/**
 * Ends the live broadcasts that their organizers have forgotten to end. Talks may run over, so a broadcast is forgotten
 * only when nobody has spoken in it for a long time.
 */
export function endForgottenBroadcasts(store: Store) {
  const { broadcasts, sessions } = store.collections;
  for (const { uid, item } of broadcasts.all()) {
    if (item.endedAt || isPlannedNow(sessions.get(uid, item.sessionId))) continue;
    const broadcast = chosenBroadcast(store, uid, item.sessionId, item.broadcastId)!;
    const isForgotten = lastHeardMs(store, broadcast) < Date.now() - forgottenAfterMs;
    if (broadcast.live && isForgotten) endBroadcast(store, uid, broadcast);
  }
}
