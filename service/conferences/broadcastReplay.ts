import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  ConferenceBroadcastReplaySchema,
  ConferenceReplayMediaKind,
  type ConferenceReplayMediaSchema,
  ConferenceReplayMediaStatus,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { hasLostDevice } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf, type ReplayFile } from './broadcastRecording.ts';
import { type PublicPart, publicPartsOf } from './publicParts.ts';
import { indexOfFilmedPart, type SentVideo, sentVideos } from './sentVideos.ts';

type ReplayMedia = MessageInitShape<typeof ConferenceReplayMediaSchema>;

const { READY, PARTIAL, PROCESSING } = ConferenceReplayMediaStatus;

/**
 * Describes the sound of a broadcast that is played from the organizers' moments. Returns undefined if there is no
 * sound.
 */
function describeMomentSound(
  store: Store,
  broadcast: ConferenceBroadcast,
): ReplayMedia | undefined {
  const recordings = publicPartsOf(store, broadcast).flatMap((part) => {
    const { uid, momentId, lengthMs } = part;
    const { moment, sources = [] } = store.collections.moments.find(uid, momentId) ?? {};
    if (!moment || !lengthMs) return [];
    const files = sources.flatMap(
      ({ assetId }) => store.collections.assets.find(uid, assetId) ?? [],
    );
    // A lost device may never send the rest of its recording, so don't wait for it.
    const isReady = moment.status === MomentStatus.DONE || hasLostDevice(store, uid, momentId);
    return { lengthMs, files, isReady };
  });
  if (recordings.length === 0) return undefined;
  const files = recordings.flatMap((recording) => recording.files);
  // All recordings must be ready. If one were missing, the sound after it would not match the times of the transcript.
  const isReady = recordings.every((recording) => recording.isReady);
  return {
    kind: ConferenceReplayMediaKind.AUDIO,
    status: isReady ? READY : PROCESSING,
    durationMs: BigInt(recordings.reduce((sum, { lengthMs }) => sum + lengthMs, 0)),
    sizeBytes: files.reduce((sum, { sizeBytes }) => sum + BigInt(sizeBytes), 0n),
    partCount: recordings.length,
    readyPartCount: isReady ? recordings.length : 0,
    mimeType: files[0]?.mimeType,
  };
}

/** Describes the files of a replay. `expected` is the number of files that are still being sent or processed. */
function describeFiles(
  { objects }: Store,
  kind: ConferenceReplayMediaKind,
  files: ReplayFile[] = [],
  expected = 0,
): ReplayMedia | undefined {
  const stored = files.map(({ key }) => objects.find(key)).filter((file) => file !== undefined);
  if (stored.length + expected === 0) return undefined;
  const statusWhileExpecting = stored.length > 0 ? PARTIAL : PROCESSING;
  return {
    kind,
    status: expected > 0 ? statusWhileExpecting : READY,
    durationMs: BigInt(files.reduce((sum, { durationMs }) => sum + durationMs, 0)),
    sizeBytes: BigInt(stored.reduce((sum, { size }) => sum + size, 0)),
    partCount: files.length + expected,
    readyPartCount: stored.length,
    mimeType: stored[0]?.contentType,
  };
}

/**
 * Adjusts the durations of the videos, so that the videos of each recording begin together with its sound. Players add
 * up the durations to find the position of a video in the replay.
 */
function alignWithSound(videos: SentVideo[], parts: PublicPart[]): ReplayFile[] {
  const ordered = videos
    .map((video) => ({ ...video, partIndex: indexOfFilmedPart(parts, video.startedAtMs) }))
    .toSorted((one, other) => one.partIndex - other.partIndex);
  let offsetMs = 0;
  return ordered.map(({ key, durationMs, partIndex }, index) => {
    const next = ordered[index + 1];
    const isLastOfRecording = next !== undefined && next.partIndex !== partIndex;
    const alignedMs = isLastOfRecording
      ? Math.max(1, parts[next.partIndex]!.offsetMs - offsetMs)
      : durationMs;
    offsetMs += alignedMs;
    return { key, durationMs: alignedMs };
  });
}

/** Returns the video files of a broadcast that has ended, and how many more files are expected. */
export function videoReplay(store: Store, broadcast: ConferenceBroadcast) {
  if (broadcast.live) return { files: [], expected: 0 };
  const { replay } = broadcastRecordingOf(store, broadcast) ?? {};
  const { files, expected } = sentVideos(store, broadcast);
  return {
    files: [...(replay?.video ?? []), ...alignWithSound(files, publicPartsOf(store, broadcast))],
    expected,
  };
}

/** Adds the available sound and video of the replay to a broadcast. */
export function withReplay(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  const replay = recording?.replay;
  const audio =
    describeFiles(store, ConferenceReplayMediaKind.AUDIO, replay?.audio) ??
    (recording && !broadcast.live ? describeMomentSound(store, broadcast) : undefined);
  const { files, expected } = videoReplay(store, broadcast);
  const video = describeFiles(store, ConferenceReplayMediaKind.VIDEO, files, expected);
  if (!audio && !video) return broadcast;
  return { ...broadcast, replay: create(ConferenceBroadcastReplaySchema, { audio, video }) };
}
