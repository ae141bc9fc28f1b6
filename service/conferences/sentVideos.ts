import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import {
  type ConferenceReplayUpload,
  ConferenceReplayUploadStatus as Status,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import type { Store } from '../store.ts';
import type { BroadcastRef, ReplayFile } from './broadcastRecording.ts';
import type { PublicPart } from './publicParts.ts';

/** A video of a broadcast that has arrived completely. */
export interface SentVideo extends ReplayFile {
  startedAtMs: number;
}

/** Returns when a video began, in milliseconds since the epoch, by the clock of the device that filmed. */
export const startOfVideo = ({ startedAt, createdAt }: ConferenceReplayUpload) =>
  timestampMs(startedAt ?? createdAt!);

/**
 * Returns the index of the latest recording that had begun when the video began. If there is none, because the device's
 * clock was set back, returns 0.
 */
export function indexOfFilmedPart(
  parts: Pick<PublicPart, 'startedAtMs'>[],
  videoStartedAtMs: number,
): number {
  const latest = parts.findLastIndex(({ startedAtMs }) => startedAtMs <= videoStartedAtMs);
  return Math.max(0, latest);
}

/**
 * Returns the key of a complete video. The key begins with the sender's user id, so that the video is deleted with the
 * sender's account.
 */
export const videoKey = (uid: number, { replayUploadId }: ConferenceReplayUpload) =>
  `${uid}/conference-replays/${replayUploadId}`;

/** Returns the folder that holds the parts of a video until they are joined. */
export const partsFolder = (uid: number, { replayUploadId }: ConferenceReplayUpload) =>
  `${uid}/conference-replay-parts/${replayUploadId}/`;

/** Returns the parts of a video that have arrived, in their order. */
export const uploadedPartsOf = ({ objects }: Store, uid: number, upload: ConferenceReplayUpload) =>
  objects
    .list(partsFolder(uid, upload))
    .map(({ key, size }) => ({ key, partNumber: Number(key.split('/').at(-1)), sizeBytes: size }))
    .toSorted((one, other) => one.partNumber - other.partNumber);

export const putUpload = ({ collections }: Store, uid: number, upload: ConferenceReplayUpload) =>
  collections.replayUploads.put(uid, upload.replayUploadId, {
    ...upload,
    updatedAt: timestampNow(),
  });

const isExpected = ({ status, expiresAt }: ConferenceReplayUpload) =>
  status === Status.FINALIZING || (status === Status.OPEN && timestampMs(expiresAt!) > Date.now());

/** Returns the uploads for a broadcast, each with the id of the user who sends it. */
export const uploadsOf = ({ collections }: Store, { broadcastId }: BroadcastRef) =>
  collections.replayUploads.all().filter(({ item }) => item.broadcastId === broadcastId);

/** Deletes the videos of a broadcast, or only those for which `isMeant` returns true. */
export function forgetVideos(
  store: Store,
  broadcast: BroadcastRef,
  isMeant: (video: ConferenceReplayUpload) => boolean = () => true,
) {
  for (const { uid, item } of uploadsOf(store, broadcast)) {
    if (!isMeant(item)) continue;
    store.objects.delete(videoKey(uid, item));
    store.objects.deleteFolder(partsFolder(uid, item));
    store.collections.replayUploads.delete(uid, item.replayUploadId);
  }
}

/** Returns the uploaded videos of a broadcast in their order, and how many more are expected. */
export function sentVideos(
  store: Store,
  broadcast: BroadcastRef,
): { files: SentVideo[]; expected: number } {
  const uploads = uploadsOf(store, broadcast);
  const files = uploads
    .filter(({ item }) => item.status === Status.COMPLETED)
    .toSorted((one, other) => one.item.replayPartNumber - other.item.replayPartNumber)
    .map(({ uid, item }) => ({
      key: videoKey(uid, item),
      durationMs: Number(item.durationMs),
      startedAtMs: startOfVideo(item),
    }))
    // Leave out videos whose files are lost.
    .filter(({ key }) => store.objects.find(key));
  return { files, expected: uploads.filter(({ item }) => isExpected(item)).length };
}
