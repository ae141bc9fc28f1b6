import { isRecord } from '#base/isRecord.ts';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { type AssetKind, newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { noteToSumUp } from '#models/moments/pendingSummaries.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { change } from '../record/copiesOnDisk.ts';
import {
  rememberRecordingUploadCheckpoint,
  updateRecordingUploadRecoveryProgress,
} from '../record/changeCopy.ts';
import {
  type FallbackMoment,
  orphanedRecordingPrefix,
  type RecordingUploadRecoveryRecord,
} from '../record/copy.ts';
import { currentPeriod } from '../record/period.ts';
import type { RecordingWork } from './recordingWork.ts';
import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from './recordedMoment.ts';

type Copy = RecordingUploadRecoveryRecord;

const kindOf = (file: File, fallbackMoment?: FallbackMoment): AssetKind =>
  fallbackMoment?.type === 'file' ? assetFileRules.importKind(file) : 'audio';

const uploadFile = (
  work: RecordingWork,
  { recoveryId, file, fallbackMoment, durationSec, uploadCheckpoint }: Copy,
): Promise<MomentAsset> =>
  momentAssetsApi.uploadMomentAsset(file, kindOf(file, fallbackMoment), {
    signal: work.signal,
    durationSec: durationSec || undefined,
    checkpoint: uploadCheckpoint,
    onProgress(fraction) {
      if (work.isCurrent()) updateRecordingUploadRecoveryProgress(recoveryId, fraction);
    },
    async onCheckpoint(checkpoint) {
      work.check();
      await rememberRecordingUploadCheckpoint(recoveryId, checkpoint);
    },
  });

/** Whether the service no longer has the file that it once took. */
function hasLostAsset({ asset, file }: Copy, failure: unknown): boolean {
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) &&
    metadata.asset_state === 'unavailable' &&
    asset !== undefined &&
    metadata.asset_id === String(asset.id) &&
    file.size > 0
  );
}

/** The user says whether the copy becomes another moment. */
async function leaveDeletedMoment(copy: Copy): Promise<void> {
  const { file, createdAt, recoveryId, fallbackMoment } = copy;
  const title = nameWithoutExtension(file.name);
  const moment = fallbackMoment ?? { title, occurredAt: new Date(createdAt).toISOString() };
  const idempotencyKey = orphanedRecordingPrefix + recoveryId;
  const changes = { momentId: undefined, fallbackMoment: { ...moment, idempotencyKey } };
  await change(copy, { ...changes, newMomentConfirmed: false, realtimeFinalized: false });
}

/** The moment that is made for the copy. An imported file makes it, and has it written down and summed up. */
async function createMoment(work: RecordingWork, copy: Copy, asset: MomentAsset): Promise<number> {
  const moment = copy.fallbackMoment!;
  const isImport = moment.type === 'file';
  const momentId = await work.after(createRecordedMoment(moment, isImport ? asset : undefined));
  if (isImport) noteToSumUp(momentId);
  await work.after(change(copy, { momentId, attached: isImport }));
  return momentId;
}

async function send(work: RecordingWork, copy: Copy): Promise<number> {
  const { momentId: known, realtimeFinalized, file } = copy;
  // A page that is gone may have brought it there, and the disk have taken no note of that.
  const hasArrived = async (momentId: number) => work.after(isInMoment(momentId, file));
  if (known !== undefined && (await hasArrived(known))) return known;
  const asset = copy.asset ?? (await work.after(uploadFile(work, copy)));
  if (!copy.asset) await work.after(change(copy, { asset }));

  const momentId = known ?? (await createMoment(work, copy, asset));
  const isThere = copy.attached || (known === undefined && (await hasArrived(momentId)));
  if (!isThere) await work.after(addRecordedAudio(momentId, asset, realtimeFinalized));
  if (known === undefined) announceNewMoment();
  return momentId;
}

async function sendAgainIfLost(work: RecordingWork, copy: Copy): Promise<number> {
  try {
    return await send(work, copy);
  } catch (failure) {
    if (!work.isCurrent() || !hasLostAsset(copy, failure)) throw failure;
    await change(copy, { asset: undefined, uploadCheckpoint: newUploadCheckpoint() });
    return send(work, copy);
  }
}

/** Sends a copy as one file, from wherever the last try ended, and brings it into its moment. */
export async function sendWhole(work: RecordingWork, copy: Copy): Promise<void> {
  try {
    currentPeriod().saved.set(work.localId, await sendAgainIfLost(work, copy));
  } catch (failure) {
    if (failure instanceof MomentGoneError) await leaveDeletedMoment(copy);
    throw failure;
  }
  await change(copy, { attached: true });
}
