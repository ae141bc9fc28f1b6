import { ifFree } from '#base/locks.ts';
import { ConferenceReplayUploadStatus } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { replayUploadApi } from './api.ts';
import { completeConferenceReplayUpload } from './completeReplay.ts';
import { replayLock } from './replayLock.ts';
import { stageAndUpload } from './sendReplayParts.ts';
import {
  allReplayManifests,
  type ConferenceReplayManifest,
  deleteReplayUploadRecords,
  putReplayManifest,
  stagedReplayParts,
} from './stagedReplays.ts';

const { OPEN, UNSPECIFIED } = ConferenceReplayUploadStatus;

/** Nothing more can be sent. */
const isReplayUploadSettled = (status: ConferenceReplayUploadStatus): boolean =>
  status !== OPEN && status !== UNSPECIFIED;

async function recover(kept: ConferenceReplayManifest): Promise<void> {
  const { replayUploadId } = kept;
  const upload = await replayUploadApi.getReplayUpload(replayUploadId).catch(ignoreNotFound);
  if (!upload || isReplayUploadSettled(upload.status))
    return deleteReplayUploadRecords(replayUploadId);

  let manifest = kept;
  async function save(changes: Partial<ConferenceReplayManifest>): Promise<void> {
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
  for (const manifest of await allReplayManifests()) {
    // To anybody else, the service knows nothing of it.
    if (manifest.ownerUserId !== ownerUserId || !isOurs()) continue;
    // Another window may still record it. What fails now has its turn again.
    await ifFree(replayLock(manifest.replayUploadId), () => recover(manifest)).catch(() => {});
  }
}
