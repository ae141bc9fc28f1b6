import { ifFree } from '#base/locks.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import { ConferenceReplayUploadStatus } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { replayUploadApi } from './api.ts';
import { nameReplay } from './nameReplay.ts';
import {
  completeConferenceReplayUpload,
  leastVideo,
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

/** How long an organizer may take to come back to a broadcast. */
const returnTimeMs = 45_000;
/** After which nobody completes an upload any more. */
const longestWaitMs = 30 * 24 * 60 * 60 * 1000;

/** Whether the broadcast goes on in a moment, which tells how long its video has to be. */
function mayGoOn({ ownerUserId, conferenceId, sessionId, broadcastId, savedAtMs = 0 }: Manifest) {
  const left = conferenceRecordingPointerBroadcastId(ownerUserId, conferenceId, sessionId);
  return left === broadcastId && Math.abs(Date.now() - savedAtMs) < returnTimeMs;
}

/**
 * How long a video lasts until the next one of its broadcast begins. Its last seconds were lost with its page, and the
 * lines of all that follows would lead to a later place.
 */
function durationUntil({ soundStartMs, durationMs }: Manifest, next?: Manifest): number {
  if (soundStartMs === undefined || next?.soundStartMs === undefined) return durationMs;
  return Math.max(durationMs, Math.round(next.soundStartMs - soundStartMs));
}

/** Nothing where the broadcast was deleted, or where its sender no longer organizes the conference. */
const findUpload = (replayUploadId: string) =>
  replayUploadApi.getReplayUpload(replayUploadId).catch((failure: unknown) => {
    if (isShutOut(failure)) return undefined;
    throw failure;
  });

/** What was filmed stays until its user has decided about it. They may also be let in again. */
async function keepRefused(kept: Manifest): Promise<void> {
  const { replayUploadId, startedAtMs, isRefused } = kept;
  if (isRefused) return;
  const { size } = await readReplayRest(replayUploadId);
  if (size >= leastVideo) {
    await putReplayManifest({ ...kept, isRefused: true });
  } else if (Date.now() - startedAtMs > longestWaitMs) {
    // Until then the service may have all of it, and wait for its end.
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

/** Its page was lost before the service had heard of it. */
async function nameLeft(ownName: string): Promise<void> {
  const manifests = await allReplayManifests();
  const manifest = manifests.find((each) => each.replayUploadId === ownName);
  if (!manifest?.isUnnamed) return;
  try {
    await renameReplay(ownName, { ...manifest, ...(await nameReplay(manifest)) });
  } catch (failure) {
    if (isShutOut(failure)) await keepRefused(manifest);
  }
}

/** While the others had their turn, another window may have recorded more of it, or finished it. */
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
  if (!next && mayGoOn(manifest)) return;
  await recover({ ...manifest, durationMs: durationUntil(manifest, next) });
}

/** Finishes what the user's interrupted broadcasts have left on this device. */
export async function recoverConferenceReplayUploads(userId: number): Promise<void> {
  const isOurs = sessionGuard();
  for (const recoverNext of [nameLeft, recoverLeft])
    for (const { ownerUserId, replayUploadId } of await allReplayManifests()) {
      // To anybody else, the service knows nothing of it.
      if (ownerUserId !== userId || !isOurs()) continue;
      // Another window may still record it. What fails now has its turn again.
      await ifFree(replayLock(replayUploadId), () => recoverNext(replayUploadId)).catch(() => {});
    }
  if (isOurs()) await showLeftReplays(userId);
}
