import { ifFree } from '#base/locks.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import { ConferenceReplayUploadStatus } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { replayUploadApi } from './api.ts';
import { registerReplay } from './registerReplay.ts';
import { completeConferenceReplayUpload, replayLock, uploadAllParts } from './sendReplayParts.ts';
import {
  allReplayManifests,
  type ConferenceReplayManifest as Manifest,
  deleteReplayUploadRecords,
  putReplayManifest,
  renameReplay,
  stagedReplayParts,
} from './stagedReplays.ts';

const { OPEN, UNSPECIFIED, FINALIZING, COMPLETED } = ConferenceReplayUploadStatus;

/** How long an organizer may take to return to an interrupted broadcast. */
const returnTimeMs = 45_000;
/** After this time, a video that the service doesn't accept counts as abandoned. */
const longestWaitMs = 30 * 24 * 60 * 60 * 1000;

/** Whether the organizer may still resume the broadcast. If so, its video isn't uploaded yet. */
function mayBeResumed({
  ownerUserId,
  conferenceId,
  sessionId,
  broadcastId,
  savedAtMs = 0,
}: Manifest) {
  const interruptedId = conferenceRecordingPointerBroadcastId(ownerUserId, conferenceId, sessionId);
  return interruptedId === broadcastId && Math.abs(Date.now() - savedAtMs) < returnTimeMs;
}

/**
 * Returns the time until the next video of the broadcast starts. Without the seconds that were lost between the videos,
 * transcript lines would lead to the wrong place in the replay.
 */
function durationUntil({ soundStartMs, durationMs }: Manifest, next?: Manifest): number {
  if (soundStartMs === undefined || next?.soundStartMs === undefined) return durationMs;
  return Math.max(durationMs, Math.round(next.soundStartMs - soundStartMs));
}

/** Returns undefined if the broadcast was deleted, or if the user no longer organizes the conference. */
const findUpload = (replayUploadId: string) =>
  replayUploadApi.getReplayUpload(replayUploadId).catch((failure: unknown) => {
    if (isShutOut(failure)) return undefined;
    throw failure;
  });

/** Deletes an old video that the service doesn't accept. Until then, the service may accept the video again. */
async function deleteIfAbandoned({ replayUploadId, startedAtMs }: Manifest): Promise<void> {
  if (Date.now() - startedAtMs > longestWaitMs) await deleteReplayUploadRecords(replayUploadId);
}

/** Uploads the rest of a video and completes its upload. Cancels the upload if there is no video. */
async function finishUpload(stored: Manifest): Promise<void> {
  const { replayUploadId } = stored;
  const { status } = (await findUpload(replayUploadId)) ?? {};
  if (status === FINALIZING || status === COMPLETED)
    return deleteReplayUploadRecords(replayUploadId);
  if (status !== OPEN && status !== UNSPECIFIED) return deleteIfAbandoned(stored);

  let manifest = stored;
  async function save(changes: Partial<Manifest>): Promise<void> {
    manifest = { ...manifest, ...changes };
    await putReplayManifest(manifest);
  }
  const sentParts = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const unsentParts = await stagedReplayParts(replayUploadId);
  const freeNumbers = [...sentParts, ...unsentParts].map(({ partNumber }) => partNumber + 1);
  await save({ nextPartNumber: Math.max(stored.nextPartNumber, ...freeNumbers) });
  await uploadAllParts(manifest, save);

  const hasParts = (await replayUploadApi.listReplayUploadParts(replayUploadId)).length > 0;
  if (hasParts) return completeConferenceReplayUpload(manifest);
  await replayUploadApi.abortReplayUpload(replayUploadId);
  await deleteReplayUploadRecords(replayUploadId);
}

/** Creates the upload of a video whose page was lost before the service had created one. */
async function createMissingUpload(manifest: Manifest): Promise<void> {
  if (!manifest.isUnnamed) return;
  try {
    const upload = await registerReplay(manifest);
    await renameReplay(manifest.replayUploadId, { ...manifest, ...upload });
  } catch (failure) {
    if (isShutOut(failure)) await deleteIfAbandoned(manifest);
  }
}

/** Finishes the upload of a video, unless the organizer may still resume the broadcast. */
async function finishInterrupted(manifest: Manifest, manifests: Manifest[]): Promise<void> {
  if (manifest.isUnnamed) return;
  const { broadcastId, startedAtMs } = manifest;
  const [next] = manifests
    .filter((other) => other.broadcastId === broadcastId && other.startedAtMs > startedAtMs)
    .toSorted((one, other) => one.startedAtMs - other.startedAtMs);
  if (!next && mayBeResumed(manifest)) return;
  await finishUpload({ ...manifest, durationMs: durationUntil(manifest, next) });
}

/** Uploads the videos that the user's interrupted broadcasts have left on this device. */
export async function recoverConferenceReplayUploads(userId: number): Promise<void> {
  const isOurs = sessionGuard();

  async function forEachVideo(work: typeof finishInterrupted): Promise<void> {
    for (const { ownerUserId, replayUploadId } of await allReplayManifests()) {
      // Skip the videos of other users, because the service would refuse the requests.
      if (ownerUserId !== userId || !isOurs()) continue;
      // Skip a video that another window is still recording. Failed uploads are repeated next time.
      await ifFree(replayLock(replayUploadId), async () => {
        // Another window may have changed the record before the lock was free.
        const manifests = await allReplayManifests();
        const manifest = manifests.find((each) => each.replayUploadId === replayUploadId);
        if (manifest) await work(manifest, manifests);
      }).catch(() => {});
    }
  }
  await forEachVideo(createMissingUpload);
  // The new uploads have new ids, so read all videos again.
  await forEachVideo(finishInterrupted);
}
