import { hashBlobMd5 } from '#base/hashBlob.ts';
import { retry } from '#base/retry.ts';
import { putIntoObjectStore } from '#models/assets/objectStore.ts';
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { isPlainSecureAddress } from '#models/assets/uploadAnswers.ts';
import { isRetryableStatus } from '#models/assets/uploadErrors.ts';
import { replayUploadApi } from './api.ts';
import {
  type ConferenceReplayManifest,
  type ConferenceReplayStagedPart,
  deleteReplayUploadRecords,
  deleteStagedReplayPart,
  stagedReplayParts,
  stageReplayPart,
} from './stagedReplays.ts';

/**
 * Returns the name of the lock that a window holds while it records a video and uploads it. Other windows must not
 * finish this video.
 */
export const replayLock = (replayUploadId: string) => `vorlane-conference-replay:${replayUploadId}`;

/** Completes an upload, so that the service makes a replay of its parts. Then deletes the video from this device. */
export async function completeConferenceReplayUpload({
  replayUploadId,
  durationMs,
}: ConferenceReplayManifest): Promise<void> {
  const listed = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const parts = listed.toSorted((one, other) => one.partNumber - other.partNumber);
  const isWhole =
    parts.length > 0 && parts.every(({ partNumber }, index) => partNumber === index + 1);
  if (!isWhole) throw new Error('Conference replay upload is incomplete');
  await replayUploadApi.completeReplayUpload(replayUploadId, parts, Math.max(1, durationMs));
  await deleteReplayUploadRecords(replayUploadId);
}

const retryDelaysMs = [750, 1500];
/** Some browsers deliver a single byte before the first picture. This byte alone is not a video. */
const leastVideoBytes = 2;

const isRefused = (failure: unknown): boolean =>
  failure instanceof ObjectStoreError && !isRetryableStatus(failure.status);

async function sendPart({
  replayUploadId,
  partNumber,
  sizeBytes,
  blob,
}: ConferenceReplayStagedPart): Promise<void> {
  const contentMd5 = await hashBlobMd5(blob);
  const part = { partNumber, sizeBytes, contentMd5 };
  const ticket = await replayUploadApi.initiateReplayUploadPart(replayUploadId, part);
  if (!ticket) throw new Error('Invalid conference replay upload ticket');
  const { uploadUrl, headers } = ticket;
  if (!isPlainSecureAddress(uploadUrl)) throw new Error('Invalid conference replay OSS upload URL');
  await retry(
    () => putIntoObjectStore(uploadUrl, headers, blob, 'Conference replay OSS'),
    (failure, attempt) => (isRefused(failure) ? undefined : retryDelaysMs[attempt]),
  );
}

type Save = (changes: Partial<ConferenceReplayManifest>) => Promise<void>;

/** Uploads the staged parts that the service doesn't have yet. */
async function uploadStagedReplayParts(replayUploadId: string): Promise<void> {
  const stagedParts = await stagedReplayParts(replayUploadId);
  if (stagedParts.length === 0) return;
  const sentParts = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const sentSizes = new Map(sentParts.map((part) => [part.partNumber, part.sizeBytes]));
  for (const part of stagedParts) {
    const sentBytes = sentSizes.get(part.partNumber);
    if (sentBytes !== undefined && sentBytes !== part.sizeBytes)
      throw new Error('Conference replay part conflicts with OSS');
    if (sentBytes === undefined) await sendPart(part);
    await deleteStagedReplayPart(part.key);
  }
}

/** Joins the stored chunks into parts of at least `leastBytes`, and uploads these parts. */
async function uploadParts(
  manifest: ConferenceReplayManifest,
  save: Save,
  leastBytes: number,
): Promise<void> {
  let { nextPartNumber } = manifest;
  while (await stageReplayPart({ ...manifest, nextPartNumber }, leastBytes)) {
    nextPartNumber += 1;
    await save({ nextPartNumber });
  }
  await uploadStagedReplayParts(manifest.replayUploadId);
}

/** Uploads the parts that have the recommended size. The shorter rest stays on this device. */
export const uploadFullParts = (manifest: ConferenceReplayManifest, save: Save): Promise<void> =>
  uploadParts(manifest, save, manifest.recommendedPartSize);

/** Uploads all parts of a video that has ended, including a shorter last one. */
export const uploadAllParts = (manifest: ConferenceReplayManifest, save: Save): Promise<void> =>
  uploadParts(manifest, save, leastVideoBytes);
