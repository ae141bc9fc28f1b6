import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  ConferenceBroadcastReplaySchema,
  ConferenceReplayMediaKind,
  type ConferenceReplayMediaSchema,
  ConferenceReplayMediaStatus,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { hasLostDevice } from '../moments/lostDevice.ts';
import { isStillMade } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf } from './broadcastRecording.ts';
import { areWritten } from './minutes.ts';
import { type ReplayFile, sentVideos } from './sentVideos.ts';
import { type Aired, type Filmed, airedOf, keptOf, type Stretch, turnOf } from './stretches.ts';

/** The sound of a broadcast whose recordings are its organizers' own moments. */
function soundOf(
  store: Store,
  stretches: Stretch[],
): MessageInitShape<typeof ConferenceReplayMediaSchema> | undefined {
  const parts = airedOf(store, stretches).flatMap(({ uid, momentId, runId, lengthMs }) => {
    const { moment, sources = [] } = store.collections.moments.find(uid, momentId) ?? {};
    if (!moment || !lengthMs) return [];
    const files = sources.flatMap(
      ({ assetId }) => store.collections.assets.find(uid, assetId) ?? [],
    );
    // A lost device may never say more.
    const isReady = moment.status === MomentStatus.DONE || hasLostDevice(store, uid, runId);
    return { lengthMs, files, isReady };
  });
  if (parts.length === 0) return undefined;
  const files = parts.flatMap((part) => part.files);
  // Without one of them, all that follows would be heard at other times than it is read.
  const isReady = parts.every((part) => part.isReady);
  return {
    kind: ConferenceReplayMediaKind.AUDIO,
    status: isReady ? ConferenceReplayMediaStatus.READY : ConferenceReplayMediaStatus.PROCESSING,
    durationMs: BigInt(parts.reduce((sum, { lengthMs }) => sum + lengthMs, 0)),
    sizeBytes: files.reduce((sum, { sizeBytes }) => sum + BigInt(sizeBytes), 0n),
    partCount: parts.length,
    readyPartCount: isReady ? parts.length : 0,
    mimeType: files[0]?.mimeType,
  };
}

/** How far a broadcast is, as its recording tells. */
function asRecorded(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  if (!recording) return broadcast;
  const { stretches, isOnlyRecorded } = recording;
  const { endedAt: completedAt } = broadcast;
  const isMade = stretches.some(({ uid, runId }) => isStillMade(store, uid, runId));
  const live = isOnlyRecorded ? !completedAt && isMade : broadcast.live;
  const hasMinutes = broadcast.hasMinutes || (!live && areWritten(store, stretches));
  if (!isOnlyRecorded) return { ...broadcast, live, hasMinutes };
  // Whoever organizes the session can end it, or send it from elsewhere.
  const recorded = { ...broadcast, live, hasMinutes, resumable: live };
  if (live || completedAt) return recorded;
  const lengthMs = airedOf(store, stretches).reduce((sum, aired) => sum + aired.lengthMs, 0);
  return { ...recorded, endedAt: timestampFromMs(timestampMs(broadcast.startedAt!) + lengthMs) };
}

function replayMedia(
  { objects }: Store,
  kind: ConferenceReplayMediaKind,
  files: ReplayFile[] = [],
  expected = 0,
): MessageInitShape<typeof ConferenceReplayMediaSchema> | undefined {
  const kept = files.map(({ key }) => objects.find(key)).filter((file) => file !== undefined);
  if (kept.length + expected === 0) return undefined;
  const { READY, PARTIAL, PROCESSING } = ConferenceReplayMediaStatus;
  return {
    kind,
    status: expected === 0 ? READY : kept.length > 0 ? PARTIAL : PROCESSING,
    durationMs: BigInt(files.reduce((sum, { durationMs }) => sum + durationMs, 0)),
    sizeBytes: BigInt(kept.reduce((sum, { size }) => sum + size, 0)),
    partCount: files.length + expected,
    readyPartCount: kept.length,
    mimeType: kept[0]?.contentType,
  };
}

/** Whether there is nothing in it, and never will be: its recordings were deleted, or nothing was recorded. */
export function isEmpty(store: Store, broadcast: ConferenceBroadcast): boolean {
  if (broadcast.live) return false;
  const { stretches = [] } = broadcastRecordingOf(store, broadcast) ?? {};
  const { files, expected } = sentVideos(store, broadcast);
  return keptOf(store, stretches).length + files.length + expected === 0;
}

/** A talk may end so long after it was to begin, whatever end is planned. */
const longestTalkMs = 4 * 60 * 60_000;

/**
 * Whether guests are told of it. In spite of a rehearsal, they wait for the talk until that must be over. If nothing
 * else was on the air by then, the talk was held earlier than planned.
 */
export function isForGuests(
  store: Store,
  { endsAt, startsAt }: ConferenceSession,
  broadcast: ConferenceBroadcast,
): boolean {
  const { isRehearsal, isFollowed } = broadcastRecordingOf(store, broadcast) ?? {};
  const latestEndMs = timestampMs(startsAt!) + longestTalkMs;
  const isToCome = Date.now() < Math.max(latestEndMs, endsAt ? timestampMs(endsAt) : 0);
  const isHidden = isRehearsal && (isFollowed || isToCome);
  return !isHidden && !isEmpty(store, broadcast);
}

/**
 * The broadcasts of a session, the newest first. Unless another is asked for, guests get what is on the air, from
 * which no second recording takes them away, and else what was last.
 */
export function broadcastsOf(store: Store, uid: number, sessionId: bigint) {
  const broadcasts = store.collections.broadcasts
    .of(uid)
    .filter((broadcast) => broadcast.sessionId === sessionId)
    .map((broadcast) => asRecorded(store, broadcast))
    .toSorted((one, other) => other.sequence - one.sequence);
  const session = store.collections.sessions.get(uid, sessionId);
  const shown = broadcasts.filter((broadcast) => isForGuests(store, session, broadcast));
  const current =
    shown.findLast(({ live }) => live) ??
    shown.find((broadcast) => !broadcastRecordingOf(store, broadcast)?.isEarlier) ??
    shown[0];
  return broadcasts.map((broadcast) => ({
    ...broadcast,
    current: broadcast === current,
    // Nobody goes on with what is only recorded beside it.
    resumable: broadcast.live && broadcast !== current ? undefined : broadcast.resumable,
  }));
}

/** Lets the video of each stretch begin where its sound does, to whose times the lines belong. */
function inTime(files: (ReplayFile & Filmed)[], stretches: Aired[]): ReplayFile[] {
  const filmed = files
    .map((file) => ({ ...file, turn: Math.max(0, turnOf(stretches, file)) }))
    .toSorted((one, other) => one.turn - other.turn);
  let endMs = 0;
  return filmed.map(({ key, durationMs, turn }, place) => {
    const beginMs = endMs;
    const nextTurn = filmed[place + 1]?.turn ?? turn;
    const isLast = nextTurn !== turn;
    endMs = isLast ? Math.max(stretches[nextTurn]!.offsetMs, beginMs + 1) : beginMs + durationMs;
    return { key, durationMs: endMs - beginMs };
  });
}

/** The video of a broadcast that is over, and how many parts of it are still to come. */
export function videoReplay(store: Store, broadcast: ConferenceBroadcast) {
  if (broadcast.live) return { files: [], expected: 0 };
  const { replay, stretches = [] } = broadcastRecordingOf(store, broadcast) ?? {};
  const { files, expected } = sentVideos(store, broadcast);
  return {
    files: [...(replay?.video ?? []), ...inTime(files, airedOf(store, stretches))],
    expected,
  };
}

/** A broadcast with what there is of its replay. */
export function presentBroadcast(
  store: Store,
  broadcast: ConferenceBroadcast,
): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  const replay = recording?.replay;
  const audio =
    replayMedia(store, ConferenceReplayMediaKind.AUDIO, replay?.audio) ??
    (recording && !broadcast.live ? soundOf(store, recording.stretches) : undefined);
  const { files, expected } = videoReplay(store, broadcast);
  const video = replayMedia(store, ConferenceReplayMediaKind.VIDEO, files, expected);
  if (!audio && !video) return broadcast;
  return { ...broadcast, replay: create(ConferenceBroadcastReplaySchema, { audio, video }) };
}

export const broadcastNotFound = () =>
  new HttpError(404, 'CONFERENCE_BROADCAST_NOT_FOUND', 'There is no such broadcast');

/** The broadcast of that id, or the current one without an id and for 0. */
export function chosenBroadcast(
  store: Store,
  uid: number,
  sessionId: bigint,
  wanted: bigint | string = 0n,
) {
  const broadcasts = broadcastsOf(store, uid, sessionId);
  if (!wanted) return broadcasts.find(({ current }) => current);
  const found = broadcasts.find(({ broadcastId }) => String(broadcastId) === String(wanted));
  if (found) return found;
  throw broadcastNotFound();
}
