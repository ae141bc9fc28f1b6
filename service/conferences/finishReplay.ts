import { setTimeout as wait } from 'node:timers/promises';
import {
  type ConferenceReplayUpload,
  ConferenceReplayUploadStatus as Status,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { isStillRecording } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { makeSeekable } from './makeSeekable.ts';
import { type PublicPart, publicPartsOf } from './publicParts.ts';
import {
  indexOfFilmedPart,
  partsFolder,
  putUpload,
  startOfVideo,
  uploadedPartsOf,
  uploadsOf,
  videoKey,
} from './sentVideos.ts';

/** How often the service checks whether a recording has ended, so that its video can be processed. */
const lookEveryMs = 1000;

/** Returns the public part of the recording during which a video was filmed. */
function filmedPartOf(store: Store, upload: ConferenceReplayUpload): PublicPart | undefined {
  const parts = publicPartsOf(store, upload);
  return parts[indexOfFilmedPart(parts, startOfVideo(upload))];
}

/** Returns where the public part of a video ends, in milliseconds, or undefined if the whole video is public. */
async function publicEndOf(
  store: Store,
  upload: ConferenceReplayUpload,
): Promise<number | undefined> {
  const filmed = filmedPartOf(store, upload);
  if (!filmed?.left) return undefined;
  // The video is cut only once, and where its public part ends is certain only after the recording has ended.
  while (isStillRecording(store, filmed.uid, filmed.momentId))
    await wait(lookEveryMs, undefined, { ref: false });
  const { publicUntilMs, runId } = filmedPartOf(store, upload) ?? {};
  if (publicUntilMs === undefined) return undefined;
  // A recording can have several videos, and this one begins after the earlier ones.
  const earlierMs = uploadsOf(store, upload)
    .filter(({ item }) => item.replayPartNumber < upload.replayPartNumber)
    .filter(({ item }) => filmedPartOf(store, item)?.runId === runId)
    .reduce((sum, { item }) => sum + Number(item.durationMs), 0);
  // If the public part ended before this video began, the difference is 0 or negative.
  return Math.max(1, publicUntilMs - earlierMs);
}

/**
 * Joins the uploaded parts to one video, and removes what isn't public. The parts are deleted last, so that the work can
 * be repeated if the service stops in between.
 */
async function joinParts(store: Store, uid: number, upload: ConferenceReplayUpload) {
  const { objects, collections, state } = store;
  const key = videoKey(uid, upload);
  const parts = uploadedPartsOf(store, uid, upload);
  const endMs = await publicEndOf(store, upload);
  if (parts.length > 0) {
    await objects.join(
      parts.map((part) => part.key),
      key,
      upload.mimeType,
    );
    await makeSeekable(store, key, { endMs });
    await store.processingHeld;
  }
  if (state.isClosed) return;
  const lengthMs = Math.min(Number(upload.durationMs), endMs ?? Infinity);
  const completed = { ...upload, status: Status.COMPLETED, durationMs: BigInt(lengthMs) };
  if (collections.replayUploads.find(uid, upload.replayUploadId)) putUpload(store, uid, completed);
  // The broadcast was deleted during this work.
  else objects.delete(key);
  objects.deleteFolder(partsFolder(uid, upload));
}

/**
 * Turns an uploaded video into a part of the replay. If that fails, guests no longer wait for the video, and the service
 * tries again at its next start.
 */
export async function finishReplay(
  store: Store,
  uid: number,
  upload: ConferenceReplayUpload,
): Promise<void> {
  try {
    await joinParts(store, uid, upload);
  } catch (failure) {
    const { collections, state } = store;
    // If the video was deleted during this work, the failure doesn't matter.
    if (state.isClosed || !collections.replayUploads.find(uid, upload.replayUploadId)) return;
    console.error(failure);
    putUpload(store, uid, { ...upload, status: Status.FAILED });
  }
}
