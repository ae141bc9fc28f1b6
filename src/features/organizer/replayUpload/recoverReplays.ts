import { ifFree } from '#base/locks.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorder/conference/recoveryPointer.ts';
import { ConferenceReplayUploadStatus } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { replayUploadApi } from './api.ts';
import { completeConferenceReplayUpload } from './completeReplay.ts';
import { replayLock } from './replayLock.ts';
import { stageAndUpload } from './sendReplayParts.ts';
import {
  allReplayManifests,
  type ConferenceReplayManifest as Manifest,
  deleteReplayUploadRecords,
  putReplayManifest,
  stagedReplayParts,
} from './stagedReplays.ts';

const { OPEN, UNSPECIFIED } = ConferenceReplayUploadStatus;

/** Nothing more can be sent. */
const isReplayUploadSettled = (status: ConferenceReplayUploadStatus): boolean =>
  status !== OPEN && status !== UNSPECIFIED;

/** In milliseconds, how long an organizer may take to come back to a broadcast. */
const returnTime = 45_000;

/** Whether the broadcast goes on in a moment, which tells how long its video has to be. */
function mayGoOn({ ownerUserId, conferenceId, sessionId, broadcastId, savedAtMs = 0 }: Manifest) {
  const left = conferenceRecordingPointerBroadcastId(ownerUserId, conferenceId, sessionId);
  return left === broadcastId && Math.abs(Date.now() - savedAtMs) < returnTime;
}

/**
 * How long a video lasts until the next one of its broadcast begins. Its last seconds were lost with its page, and the
 * lines of all that follows would lead to a later place.
 */
function durationUntil({ soundStartMs, durationMs }: Manifest, next?: Manifest): number {
  if (soundStartMs === undefined || next?.soundStartMs === undefined) return durationMs;
  return Math.max(durationMs, Math.round(next.soundStartMs - soundStartMs));
}

async function recover(kept: Manifest): Promise<void> {
  const { replayUploadId } = kept;
  const upload = await replayUploadApi.getReplayUpload(replayUploadId).catch(ignoreNotFound);
  if (!upload || isReplayUploadSettled(upload.status))
    return deleteReplayUploadRecords(replayUploadId);

  let manifest = kept;
  async function save(changes: Partial<Manifest>): Promise<void> {
    manifest = { ...manifest, ...changes };
    await putReplayManifest(manifest);
  }
  const sent = await replayUploadApi.listReplayUploadParts(replayUploadId);
  const staged = await stagedReplayParts(replayUploadId);
  const numbers = [...sent, ...staged].map(({ partNumber }) => partNumber + 1);
  await save({ nextPartNumber: Math.max(kept.nextPartNumber, ...numbers) });
  await stageAndUpload(manifest, save, true);

  const hasParts = (await replayUploadApi.listReplayUploadParts(replayUploadId)).length > 0;
  if (hasParts) return completeConferenceReplayUpload(manifest);
  await replayUploadApi.abortReplayUpload(replayUploadId);
  await deleteReplayUploadRecords(replayUploadId);
}

/** Finishes what the user's interrupted broadcasts have left on this device. */
export async function recoverConferenceReplayUploads(ownerUserId: number): Promise<void> {
  const isOurs = sessionGuard();
  const manifests = await allReplayManifests();
  for (const manifest of manifests) {
    // To anybody else, the service knows nothing of it.
    if (manifest.ownerUserId !== ownerUserId || !isOurs()) continue;
    const [next] = manifests
      .filter(
        ({ broadcastId, startedAtMs }) =>
          broadcastId === manifest.broadcastId && startedAtMs > manifest.startedAtMs,
      )
      .toSorted((one, other) => one.startedAtMs - other.startedAtMs);
    if (!next && mayGoOn(manifest)) continue;
    const durationMs = durationUntil(manifest, next);
    // Another window may still record it. What fails now has its turn again.
    const finish = () => recover({ ...manifest, durationMs });
    await ifFree(replayLock(manifest.replayUploadId), finish).catch(() => {});
  }
}
