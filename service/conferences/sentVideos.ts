import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import {
  type ConferenceReplayUpload,
  ConferenceReplayUploadStatus as Status,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import type { Store } from '../store.ts';
import type { BroadcastRef, ReplayFile } from './broadcastRecording.ts';
import type { PublicPart } from './publicParts.ts';

/** Who filmed a video of a broadcast, and when. */
export interface Filmed {
  uid: number;
  /** In milliseconds since the epoch, by the clock of the device that filmed. */
  startedAtMs: number;
}

/**
 * Returns the index of the user's latest recording that began before the video, or -1 if the user has no recording. If
 * the device's clock was set back, returns the user's first recording.
 */
export function indexOfFilmedPart(
  parts: Pick<PublicPart, 'uid' | 'startedAtMs'>[],
  { uid, startedAtMs }: Filmed,
): number {
  const first = parts.findIndex((part) => part.uid === uid);
  const latest = parts.findLastIndex((part) => part.uid === uid && part.startedAtMs <= startedAtMs);
  return Math.max(first, latest);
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
  isMeant: (filmed: Filmed) => boolean = () => true,
) {
  for (const { uid, item } of uploadsOf(store, broadcast)) {
    if (!isMeant(filmedIn(uid, item))) continue;
    store.objects.delete(videoKey(uid, item));
    store.objects.deleteFolder(partsFolder(uid, item));
    store.collections.replayUploads.delete(uid, item.replayUploadId);
  }
}

export const filmedIn = (uid: number, upload: ConferenceReplayUpload): Filmed => ({
  uid,
  startedAtMs: timestampMs(upload.startedAt ?? upload.createdAt!),
});

/** Returns the uploaded videos of a broadcast in their order, and how many more are expected. */
export function sentVideos(
  store: Store,
  broadcast: BroadcastRef,
): { files: (ReplayFile & Filmed)[]; expected: number } {
  const uploads = uploadsOf(store, broadcast);
  const files = uploads
    .filter(({ item }) => item.status === Status.COMPLETED)
    .toSorted((one, other) => one.item.replayPartNumber - other.item.replayPartNumber)
    .map(({ uid, item }) => ({
      key: videoKey(uid, item),
      durationMs: Number(item.durationMs),
      ...filmedIn(uid, item),
    }))
    // Leave out videos whose files are lost.
    .filter(({ key }) => store.objects.find(key));
  return { files, expected: uploads.filter(({ item }) => isExpected(item)).length };
}
