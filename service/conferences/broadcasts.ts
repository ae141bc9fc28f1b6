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
import { endPicture } from './liveMedia.ts';
import { areWritten } from './minutes.ts';
import { forgetVideos, type ReplayFile, sentVideos } from './sentVideos.ts';
import {
  type Aired,
  type Filmed,
  airedOf,
  endOnAir,
  keptOf,
  leaveAir,
  type Stretch,
  turnOf,
  wordsOf,
} from './stretches.ts';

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

export interface SpeakerKnowledge {
  speakerId: string;
  externalId: string;
  title: string;
  url: string;
  excerpt: string;
  publishedAt: string;
}

/** What a broadcast is made of: what was on the air, and what is known of it. */
export interface BroadcastRecording {
  /** In the order in which they were sent. The last one may still be. */
  stretches: Stretch[];
  /** Which listed speaker a speaker of the transcript is. */
  bindings: { transcriptSpeakerId: string; speakerId: string }[];
  replay: Partial<Record<'audio' | 'video', ReplayFile[]>>;
  /** What its speakers have said elsewhere. */
  knowledge?: SpeakerKnowledge[];
  /** Nobody opened and ends the broadcast: it is there because this was recorded, and as long as it is. */
  isOnlyRecorded?: boolean;
  /** It was over when somebody added it, while another was on the air: the audience of that one stays there. */
  isEarlier?: boolean;
  /** It had ended long before its talk was to begin. */
  isRehearsal?: boolean;
  /** Another one was on the air later: if this is a rehearsal, it never was the talk. */
  isFollowed?: boolean;
}

const nothingRecorded: BroadcastRecording = { stretches: [], bindings: [], replay: {} };

const recordingsOf = ({ state }: Store) => state.table<BroadcastRecording>('broadcast_recording');

export const broadcastRecordingOf = (
  store: Store,
  { broadcastId }: Pick<ConferenceBroadcast, 'broadcastId'>,
) => recordingsOf(store).get(broadcastId);

export const putRecording = (store: Store, broadcastId: bigint, recording: BroadcastRecording) =>
  recordingsOf(store).put(broadcastId, recording);

export const deleteBroadcastRecording = (store: Store, { broadcastId }: ConferenceBroadcast) =>
  recordingsOf(store).delete(broadcastId);

export function forgetBroadcast(store: Store, uid: number, broadcast: ConferenceBroadcast) {
  const { broadcastId } = broadcast;
  deleteBroadcastRecording(store, broadcast);
  forgetVideos(store, { broadcastId });
  endPicture(store, broadcast);
  store.collections.broadcasts.delete(uid, broadcastId);
}

/** Whoever deletes a recording deletes its sound, which its video has, too. */
export function forgetFilmed(store: Store, uid: number, momentId: bigint) {
  for (const { item: broadcast } of store.collections.broadcasts.all()) {
    const stretches = airedOf(store, broadcastRecordingOf(store, broadcast)?.stretches ?? []);
    const deleted = stretches.findIndex(
      (stretch) => stretch.uid === uid && stretch.momentId === String(momentId),
    );
    if (deleted >= 0)
      forgetVideos(store, broadcast, (filmed) => turnOf(stretches, filmed) === deleted);
  }
}

/** Whoever sends the broadcast is off the air, while the device goes on. */
export function takeOffAir(
  store: Store,
  broadcast: Pick<ConferenceBroadcast, 'broadcastId'>,
  about: Pick<BroadcastRecording, 'isRehearsal'> = {},
) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const stretches = recording.stretches.map((stretch) => leaveAir(store, stretch));
  putRecording(store, broadcast.broadcastId, { ...recording, ...about, stretches });
}

/** Whoever is shut out for longer is told, and may say what is not for the audience. */
const longestAbsenceMs = 60_000;

/** Whoever was shut out for a moment, and sends again or says again what they record, is heard as before. */
export function putBackOnAir(store: Store, broadcast: ConferenceBroadcast, uid: number) {
  const recording = broadcastRecordingOf(store, broadcast);
  const latest = recording?.stretches.at(-1);
  const isLeft = latest?.left && latest.uid === uid && isStillMade(store, uid, latest.runId);
  if (!isLeft || broadcast.endedAt) return;
  if (Date.now() - latest.left!.atMs > longestAbsenceMs)
    throw new HttpError(409, 'CONFERENCE_RECORDING_PRIVATE', 'It has gone on in private');
  const stretches = recording!.stretches.with(-1, { ...latest, left: undefined });
  putRecording(store, broadcast.broadcastId, { ...recording!, stretches });
}

/** From now on the audience hears this recording, and no longer what it heard before. */
export function putOnAir(
  store: Store,
  broadcast: ConferenceBroadcast,
  next: Stretch,
  origin: Pick<BroadcastRecording, 'isOnlyRecorded' | 'isEarlier'>,
) {
  const { stretches, ...about } = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  // Devices say so whenever they connect, and at the end.
  const isKnown = stretches.some(
    ({ uid, momentId }) => uid === next.uid && momentId === next.momentId,
  );
  if (isKnown) return putBackOnAir(store, broadcast, next.uid);
  const earlier = stretches.map((stretch) => leaveAir(store, stretch));
  const { endedAt, broadcastId } = broadcast;
  const latest = endedAt && !origin.isOnlyRecorded ? endOnAir(store, next, endedAt) : next;
  putRecording(store, broadcastId, { ...about, ...origin, stretches: [...earlier, latest] });
  const { sessionId } = broadcast;
  for (const { item: other } of store.collections.broadcasts.with({ sessionId })) {
    const recording = broadcastRecordingOf(store, other);
    if (recording && other.broadcastId !== broadcastId)
      putRecording(store, other.broadcastId, { ...recording, isFollowed: true });
  }
}

/** Whoever no longer organizes a conference is off the air. A colleague can go on with the broadcast. */
export function takeStrangersOffAir(
  store: Store,
  owner: number,
  conferenceId: bigint,
  organizers: number[],
) {
  const sessions = store.collections.sessions
    .of(owner)
    .filter((session) => session.conferenceId === conferenceId)
    .map(({ sessionId }) => sessionId);
  for (const broadcast of store.collections.broadcasts.of(owner)) {
    const sender = broadcastRecordingOf(store, broadcast)?.stretches.at(-1)?.uid;
    const isStranger = sender !== undefined && !organizers.includes(sender);
    if (isStranger && sessions.includes(broadcast.sessionId)) takeOffAir(store, broadcast);
  }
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

/** Everything that was said until now, in a broadcast that runs or is over. */
export const linesOf = (store: Store, broadcast: Pick<ConferenceBroadcast, 'broadcastId'>) =>
  airedOf(store, broadcastRecordingOf(store, broadcast)?.stretches ?? []).flatMap((aired) =>
    wordsOf(store, aired),
  );
