import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type ConferenceReplayUpload,
  ConferenceReplayUploadStatus as Status,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import type { Store } from '../store.ts';
import type { Filmed } from './stretches.ts';

/** One file of a replay, by its key in the object store. */
export interface ReplayFile {
  key: string;
  durationMs: number;
}

/** Where the video of an upload lies once it is whole: with all else that belongs to who sends it. */
export const videoKey = (uid: number, { replayUploadId }: ConferenceReplayUpload) =>
  `${uid}/conference-replays/${replayUploadId}`;

/** Holds the parts until then. */
export const partsFolder = (uid: number, { replayUploadId }: ConferenceReplayUpload) =>
  `${uid}/conference-replay-parts/${replayUploadId}/`;

const isExpected = ({ status, expiresAt }: ConferenceReplayUpload) =>
  status === Status.FINALIZING || (status === Status.OPEN && timestampMs(expiresAt!) > Date.now());

type Named = Pick<ConferenceBroadcast, 'broadcastId'>;

/** With whoever sends them. */
export const uploadsOf = ({ collections }: Store, { broadcastId }: Named) =>
  collections.replayUploads.all().filter(({ item }) => item.broadcastId === broadcastId);

/** Those of one recording, or of the whole broadcast. */
export function forgetVideos(
  store: Store,
  broadcast: Named,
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

/** The videos that organizers have sent of a broadcast, in their order, and how many are still to come. */
export function sentVideos(
  store: Store,
  broadcast: Named,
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
    // A file may be lost.
    .filter(({ key }) => store.objects.find(key));
  return { files, expected: uploads.filter(({ item }) => isExpected(item)).length };
}
