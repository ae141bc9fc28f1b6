import { replayUploadApi } from './api.ts';
import { type ConferenceReplayManifest, deleteReplayUploadRecords } from './stagedReplays.ts';

/** Lets the service make a replay of the parts that it holds. Then this device needs nothing of it any more. */
export async function completeConferenceReplayUpload({
  replayUploadId,
  durationMs,
}: ConferenceReplayManifest): Promise<void> {
  const listed = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const parts = listed.toSorted((one, other) => one.partNumber - other.partNumber);
  const isWhole =
    parts.length > 0 && parts.every(({ partNumber }, place) => partNumber === place + 1);
  if (!isWhole) throw new Error('Conference replay upload is incomplete');
  await replayUploadApi.completeReplayUpload(replayUploadId, parts, Math.max(1, durationMs));
  await deleteReplayUploadRecords(replayUploadId);
}
