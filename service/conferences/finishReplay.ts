import { setTimeout as wait } from 'node:timers/promises';
import {
  type ConferenceReplayUpload,
  ConferenceReplayUploadStatus as Status,
} from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { snapshotOf } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { makeSeekable } from './makeSeekable.ts';
import { lastWordsMs, type PublicPart, publicPartsOf } from './publicParts.ts';
import {
  filmedIn,
  indexOfFilmedPart,
  partsFolder,
  putUpload,
  uploadedPartsOf,
  uploadsOf,
  videoKey,
} from './sentVideos.ts';

const hourMs = 60 * 60_000;
const mostAttempts = 3;
/** How often the service checks whether a recording has ended, so that its video can be processed. */
const lookEveryMs = 1000;

/** Returns the public part of the recording during which a video was filmed. */
function filmedPartOf(
  store: Store,
  uid: number,
  upload: ConferenceReplayUpload,
): PublicPart | undefined {
  const parts = publicPartsOf(store, upload);
  return parts[indexOfFilmedPart(parts, filmedIn(uid, upload))];
}

/** Waits until the end of the public part of a recording no longer changes. */
async function waitForPublicEnd(store: Store, part: PublicPart): Promise<void> {
  const { uid, momentId, left } = part;
  if (!left) return;
  // The device needs some time to stop recording after its broadcast.
  const stoppedAtMs = left.atMs + lastWordsMs;
  await wait(Math.max(0, stoppedAtMs - Date.now()), undefined, { ref: false });
  // If the device had recorded much sound that the service didn't have yet, that sound may show that more of the video
  // is public. So wait until the recording has ended, or is paused, because a pause may last for days.
  const { recordedMs = Infinity, arrivedMs = 0 } = left;
  const lacksSound = recordedMs - arrivedMs > lastWordsMs;
  while (lacksSound && snapshotOf(store, uid, momentId)?.captureReady)
    await wait(lookEveryMs, undefined, { ref: false });
}

/** Returns where the public part of a video ends, in milliseconds, or undefined if the whole video is public. */
async function publicEndOf(
  store: Store,
  uid: number,
  upload: ConferenceReplayUpload,
): Promise<number | undefined> {
  const filmed = filmedPartOf(store, uid, upload);
  if (!filmed?.left) return undefined;
  await waitForPublicEnd(store, filmed);
  const { publicUntilMs, runId } = filmedPartOf(store, uid, upload) ?? {};
  if (publicUntilMs === undefined) return undefined;
  // A recording can have several videos, and this one begins after the earlier ones.
  const earlierMs = uploadsOf(store, upload)
    .filter(({ item }) => item.replayPartNumber < upload.replayPartNumber)
    .filter((earlier) => filmedPartOf(store, earlier.uid, earlier.item)?.runId === runId)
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
  const endMs = await publicEndOf(store, uid, upload);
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
 * Turns an uploaded video into a part of the replay. If that fails, tries again every hour. After the last attempt,
 * guests no longer wait for the video.
 */
export async function finishReplay(
  store: Store,
  uid: number,
  upload: ConferenceReplayUpload,
  attempt = 1,
): Promise<void> {
  try {
    await joinParts(store, uid, upload);
  } catch (failure) {
    const { collections, state } = store;
    // If the video was deleted during this work, the failure doesn't matter.
    if (state.isClosed || !collections.replayUploads.find(uid, upload.replayUploadId)) return;
    console.error(failure);
    if (attempt === mostAttempts) putUpload(store, uid, { ...upload, status: Status.FAILED });
    else setTimeout(() => void finishReplay(store, uid, upload, attempt + 1), hourMs).unref();
  }
}
