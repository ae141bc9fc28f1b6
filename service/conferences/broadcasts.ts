import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  ConferenceBroadcastReplaySchema,
  ConferenceReplayMediaKind,
  type ConferenceReplayMediaSchema,
  ConferenceReplayMediaStatus,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillMade } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { linesIn } from '../summary/runEvents.ts';
import { endPicture } from './liveMedia.ts';
import { forgetVideos, type ReplayFile, sentVideos } from './sentVideos.ts';

/** The sound of a broadcast whose recording is an organizer's own moment. */
function soundOfMoment(
  { collections }: Store,
  { uid, momentId }: { uid: number; momentId: string },
): MessageInitShape<typeof ConferenceReplayMediaSchema> | undefined {
  const { moment, sources = [] } = collections.moments.find(uid, momentId) ?? {};
  if (!moment?.durationSec) return undefined;
  const files = sources.flatMap(({ assetId }) => collections.assets.find(uid, assetId) ?? []);
  const isReady = moment.status === MomentStatus.DONE;
  return {
    kind: ConferenceReplayMediaKind.AUDIO,
    status: isReady ? ConferenceReplayMediaStatus.READY : ConferenceReplayMediaStatus.PROCESSING,
    durationMs: BigInt(moment.durationSec * 1000),
    sizeBytes: files.reduce((sum, { sizeBytes }) => sum + BigInt(sizeBytes), 0n),
    partCount: 1,
    readyPartCount: isReady ? 1 : 0,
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

/** What a broadcast is made of: the run that listened, and what was written down and kept. */
export interface BroadcastRecording {
  uid: number;
  /** Its events are what the audience reads while it is live. */
  runId: string;
  /** Under this id its transcript is filed. */
  momentId: string;
  /** Which listed speaker a speaker of the transcript is. */
  bindings: { transcriptSpeakerId: string; speakerId: string }[];
  replay: Partial<Record<'audio' | 'video', ReplayFile[]>>;
  /** What its speakers have said elsewhere. */
  knowledge?: SpeakerKnowledge[];
  /** Nobody opened and ends the broadcast: it is there because this was recorded, and as long as it is. */
  isOnlyRecorded?: boolean;
}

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

/** How far a broadcast is, as its recording tells. */
function asRecorded(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  if (!recording) return broadcast;
  const { uid, runId, momentId, isOnlyRecorded } = recording;
  const { endedAt: completedAt } = broadcast;
  const live = isOnlyRecorded ? !completedAt && isStillMade(store, uid, runId) : broadcast.live;
  const isSummedUp = store.collections.runs.find(uid, runId)?.status === RunStatus.COMPLETED;
  const hasMinutes = broadcast.hasMinutes || (!live && isSummedUp);
  if (!isOnlyRecorded || live || completedAt) return { ...broadcast, live, hasMinutes };
  const seconds = store.collections.moments.find(uid, momentId)?.moment?.durationSec ?? 0;
  const endedAt = timestampFromMs(timestampMs(broadcast.startedAt!) + seconds * 1000);
  return { ...broadcast, live, hasMinutes, endedAt };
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

/** The broadcasts of a session, the newest first. That one is shown unless another is asked for. */
export const broadcastsOf = (store: Store, uid: number, sessionId: bigint) =>
  store.collections.broadcasts
    .of(uid)
    .filter((broadcast) => broadcast.sessionId === sessionId)
    .map((broadcast) => asRecorded(store, broadcast))
    .toSorted((one, other) => other.sequence - one.sequence)
    .map((broadcast, place) => ({ ...broadcast, current: place === 0 }));

/** The video of a broadcast that is over, and how many parts of it are still to come. */
export function videoReplay(store: Store, broadcast: ConferenceBroadcast) {
  if (broadcast.live) return { files: [], expected: 0 };
  const { files, expected } = sentVideos(store, broadcast);
  return {
    files: [...(broadcastRecordingOf(store, broadcast)?.replay.video ?? []), ...files],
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
    (recording && !broadcast.live ? soundOfMoment(store, recording) : undefined);
  const { files, expected } = videoReplay(store, broadcast);
  const video = replayMedia(store, ConferenceReplayMediaKind.VIDEO, files, expected);
  if (!audio && !video) return broadcast;
  return { ...broadcast, replay: create(ConferenceBroadcastReplaySchema, { audio, video }) };
}

/** The broadcast of that id, or the current one without an id and for 0. */
export function chosenBroadcast(
  store: Store,
  uid: number,
  sessionId: bigint,
  wanted: bigint | string = 0n,
) {
  const broadcasts = broadcastsOf(store, uid, sessionId);
  if (!wanted) return broadcasts[0];
  const found = broadcasts.find(({ broadcastId }) => String(broadcastId) === String(wanted));
  if (found) return found;
  throw new HttpError(404, 'CONFERENCE_BROADCAST_NOT_FOUND', 'There is no such broadcast');
}

/** Everything that was said until now, in a broadcast that runs or is over. */
export function linesOf(store: Store, broadcast: ConferenceBroadcast) {
  const recording = broadcastRecordingOf(store, broadcast);
  if (!recording) return [];
  const { uid, momentId, runId } = recording;
  const filed = store.collections.transcripts.find(uid, momentId);
  return filed?.segments ?? linesIn(store.runEvents.of(runId).events);
}
