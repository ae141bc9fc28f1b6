import { replayUploadApi } from './api.ts';
import type { ConferenceReplayManifest } from './stagedReplays.ts';

const usualPartSize = 8 * 1024 * 1024;

/** Creates the upload of a video at the service. Returns the id, filename and part size of the upload. */
export async function registerReplay({
  replayUploadId: temporaryId,
  ...about
}: ConferenceReplayManifest) {
  // If the response is lost, the next attempt with the same key returns the same upload.
  const request = { ...about, idempotencyKey: temporaryId };
  const answer = await replayUploadApi.initiateReplayUpload(request);
  if (!answer.replayUpload) throw new Error('Video replay upload was not created');
  const { replayUploadId, filename } = answer.replayUpload;
  const recommendedPartSize = answer.recommendedPartSizeBytes || usualPartSize;
  return { replayUploadId, filename, recommendedPartSize, isUnnamed: false };
}
