import type { MessageInitShape } from '@bufbuild/protobuf';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  ConferenceBroadcastReplaySchema,
  ConferenceReplayMediaKind,
  type ConferenceReplayMediaSchema,
  ConferenceReplayMediaStatus,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { hasLostDevice } from '../moments/lostDevice.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf, type ReplayFile } from './broadcastRecording.ts';
import { type PublicPart, publicPartsOf } from './publicParts.ts';
import { type Filmed, indexOfFilmedPart, sentVideos } from './sentVideos.ts';

/**
 * Describes the sound of a broadcast that is played from the organizers' moments. Returns undefined if there is no
 * sound.
 */
function soundOf(
  store: Store,
  broadcast: ConferenceBroadcast,
): MessageInitShape<typeof ConferenceReplayMediaSchema> | undefined {
  const parts = publicPartsOf(store, broadcast).flatMap(({ uid, momentId, runId, lengthMs }) => {
    const { moment, sources = [] } = store.collections.moments.find(uid, momentId) ?? {};
    if (!moment || !lengthMs) return [];
    const files = sources.flatMap(
      ({ assetId }) => store.collections.assets.find(uid, assetId) ?? [],
    );
    // A lost device may never send the rest of its recording, so don't wait for it.
    const isReady = moment.status === MomentStatus.DONE || hasLostDevice(store, uid, runId);
    return { lengthMs, files, isReady };
  });
  if (parts.length === 0) return undefined;
  const files = parts.flatMap((part) => part.files);
  // All recordings must be ready. If one were missing, the sound after it would not match the times of the transcript.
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

/** Adjusts the durations of the videos, so that each video begins together with the sound of its recording. */
function inTime(files: (ReplayFile & Filmed)[], parts: PublicPart[]): ReplayFile[] {
  const filmed = files
    .map((file) => ({ ...file, turn: Math.max(0, indexOfFilmedPart(parts, file)) }))
    .toSorted((one, other) => one.turn - other.turn);
  let endMs = 0;
  return filmed.map(({ key, durationMs, turn }, place) => {
    const beginMs = endMs;
    const nextTurn = filmed[place + 1]?.turn ?? turn;
    const isLast = nextTurn !== turn;
    endMs = isLast ? Math.max(parts[nextTurn]!.offsetMs, beginMs + 1) : beginMs + durationMs;
    return { key, durationMs: endMs - beginMs };
  });
}

/** Returns the video files of a broadcast that has ended, and how many more files are expected. */
export function videoReplay(store: Store, broadcast: ConferenceBroadcast) {
  if (broadcast.live) return { files: [], expected: 0 };
  const { replay } = broadcastRecordingOf(store, broadcast) ?? {};
  const { files, expected } = sentVideos(store, broadcast);
  return {
    files: [...(replay?.video ?? []), ...inTime(files, publicPartsOf(store, broadcast))],
    expected,
  };
}

/** Adds the available sound and video of the replay to a broadcast. */
export function withReplay(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  const replay = recording?.replay;
  const audio =
    replayMedia(store, ConferenceReplayMediaKind.AUDIO, replay?.audio) ??
    (recording && !broadcast.live ? soundOf(store, broadcast) : undefined);
  const { files, expected } = videoReplay(store, broadcast);
  const video = replayMedia(store, ConferenceReplayMediaKind.VIDEO, files, expected);
  if (!audio && !video) return broadcast;
  return { ...broadcast, replay: create(ConferenceBroadcastReplaySchema, { audio, video }) };
}
