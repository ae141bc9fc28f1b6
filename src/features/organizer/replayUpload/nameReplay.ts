import { replayUploadApi } from './api.ts';
import type { ConferenceReplayManifest } from './stagedReplays.ts';

const usualPartSize = 8 * 1024 * 1024;

/** Announces a video to the service, and answers what that makes of it. */
export async function nameReplay({ replayUploadId: ownName, ...about }: ConferenceReplayManifest) {
  // Under the same key it has the same name: an answer may be lost on its way.
  const wanted = { ...about, idempotencyKey: ownName };
  const answer = await replayUploadApi.initiateReplayUpload(wanted);
  if (!answer.replayUpload) throw new Error('Video replay upload was not created');
  const { replayUploadId, filename } = answer.replayUpload;
  const recommendedPartSize = answer.recommendedPartSizeBytes || usualPartSize;
  return { replayUploadId, filename, recommendedPartSize, isUnnamed: false };
}
