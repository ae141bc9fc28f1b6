import { ifFree } from '#base/locks.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import { ConferenceReplayUploadStatus } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { replayUploadApi } from './api.ts';
import { registerReplay } from './registerReplay.ts';
import {
  completeConferenceReplayUpload,
  leastVideoBytes,
  replayLock,
  stageAndUpload,
} from './sendReplayParts.ts';
import { readReplayRest } from './replayFile.ts';
import { showLeftReplays } from './showLeftReplays.ts';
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
/** After this time, an unfinished upload counts as abandoned. */
const longestWaitMs = 30 * 24 * 60 * 60 * 1000;

/** Whether the organizer may still resume the broadcast. If so, its video isn't uploaded yet. */
function mayBeResumed({
  ownerUserId,
  conferenceId,
  sessionId,
  broadcastId,
  savedAtMs = 0,
}: Manifest) {
  const left = conferenceRecordingPointerBroadcastId(ownerUserId, conferenceId, sessionId);
  return left === broadcastId && Math.abs(Date.now() - savedAtMs) < returnTimeMs;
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

/** Keeps a refused video until the user decides what to do with it. */
async function keepRefused(kept: Manifest): Promise<void> {
  const { replayUploadId, startedAtMs, isRefused } = kept;
  if (isRefused) return;
  const { size } = await readReplayRest(replayUploadId);
  if (size >= leastVideoBytes) {
    await putReplayManifest({ ...kept, isRefused: true });
  } else if (Date.now() - startedAtMs > longestWaitMs) {
    // The service may still need this small rest of a video, so delete it only after a long time.
    await deleteReplayUploadRecords(replayUploadId);
  }
}

async function recover(kept: Manifest): Promise<void> {
  const { replayUploadId } = kept;
  const { status } = (await findUpload(replayUploadId)) ?? {};
  if (status === FINALIZING || status === COMPLETED)
    return deleteReplayUploadRecords(replayUploadId);
  if (status !== OPEN && status !== UNSPECIFIED) return keepRefused(kept);

  let manifest = kept;
  async function save(changes: Partial<Manifest>): Promise<void> {
    manifest = { ...manifest, ...changes };
    await putReplayManifest(manifest);
  }
  const sent = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const staged = await stagedReplayParts(replayUploadId);
  const numbers = [...sent, ...staged].map(({ partNumber }) => partNumber + 1);
  await save({ nextPartNumber: Math.max(kept.nextPartNumber, ...numbers), isRefused: false });
  await stageAndUpload(manifest, save, true);

  const hasParts = (await replayUploadApi.listReplayUploadParts(replayUploadId)).length > 0;
  if (hasParts) return completeConferenceReplayUpload(manifest);
  await replayUploadApi.abortReplayUpload(replayUploadId);
  await deleteReplayUploadRecords(replayUploadId);
}

/** Creates the upload of a video whose page was lost before the service had assigned an id. */
async function registerLeft(temporaryId: string): Promise<void> {
  const manifests = await allReplayManifests();
  const manifest = manifests.find((each) => each.replayUploadId === temporaryId);
  if (!manifest?.isUnnamed) return;
  try {
    await renameReplay(temporaryId, { ...manifest, ...(await registerReplay(manifest)) });
  } catch (failure) {
    if (isShutOut(failure)) await keepRefused(manifest);
  }
}

/**
 * Uploads the rest of a video. Another window may have changed the video's record, so the record is read again first.
 */
async function recoverLeft(replayUploadId: string): Promise<void> {
  const manifests = await allReplayManifests();
  const manifest = manifests.find((each) => each.replayUploadId === replayUploadId);
  if (!manifest || manifest.isUnnamed) return;
  const [next] = manifests
    .filter(
      ({ broadcastId, startedAtMs }) =>
        broadcastId === manifest.broadcastId && startedAtMs > manifest.startedAtMs,
    )
    .toSorted((one, other) => one.startedAtMs - other.startedAtMs);
  if (!next && mayBeResumed(manifest)) return;
  await recover({ ...manifest, durationMs: durationUntil(manifest, next) });
}

/** Uploads the videos that the user's interrupted broadcasts have left on this device. */
export async function recoverConferenceReplayUploads(userId: number): Promise<void> {
  const isOurs = sessionGuard();
  for (const recoverNext of [registerLeft, recoverLeft])
    for (const { ownerUserId, replayUploadId } of await allReplayManifests()) {
      // Skip the videos of other users, because the service would refuse the requests.
      if (ownerUserId !== userId || !isOurs()) continue;
      // Skip a video that another window is still recording. Failed uploads are repeated next time.
      await ifFree(replayLock(replayUploadId), () => recoverNext(replayUploadId)).catch(() => {});
    }
  if (isOurs()) await showLeftReplays(userId);
}
