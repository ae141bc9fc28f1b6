import { isRecord } from '#base/isRecord.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { noteToSumUp } from '#models/moments/pendingSummaries.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { currentPeriod } from '../copies/period.ts';
import { hasWholeFile, type Copy } from '../copies/copy.ts';
import { asWhole } from '../copies/uploadStrategy.ts';
import { leaveDeletedMoment } from './lostMoment.ts';
import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from './recordedMoment.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Whether the service no longer has the file that it once took. */
function isAssetLost({ id }: MomentAsset, failure: unknown): boolean {
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) && metadata.asset_state === 'unavailable' && metadata.asset_id === String(id)
  );
}

/** The recording is in its moment, which whoever waits for it learns also after it has left this device. */
export async function noteSaved(work: RecordingWork, momentId: number): Promise<void> {
  currentPeriod().saved.set(work.localId, momentId);
  await work.update({ attachedMomentId: momentId });
}

/** The moment that is made for the recording. An imported file makes it, and has it written down and summed up. */
async function makeMoment(work: RecordingWork, { target, asset }: Copy): Promise<number> {
  const fallback = target!.fallback!;
  const isImport = fallback.type === 'file';
  const momentId = await work.after(createRecordedMoment(fallback, isImport ? asset : undefined));
  if (isImport) noteToSumUp(momentId);
  await work.update({ target: { ...target, momentId } });
  return momentId;
}

async function add(work: RecordingWork, copy: Copy): Promise<void> {
  const { asset, target, filename } = copy;
  const isLeft = !currentPeriod().live.has(work.localId);
  const whole = { name: filename, size: asset!.size_bytes };
  try {
    const momentId = target!.momentId ?? (await makeMoment(work, copy));
    // A page that is gone may have sent all of it, and the disk have taken no note of that.
    if (!(isLeft && (await work.after(isInMoment(momentId, whole))))) {
      await work.checkStored();
      await work.after(addRecordedAudio(momentId, asset!, target!.realtimeFinalized));
    }
    await noteSaved(work, momentId);
  } catch (failure) {
    if (failure instanceof MomentGoneError) await leaveDeletedMoment(work);
    throw failure;
  }
  if (isLeft) announceNewMoment();
}

/** Brings the sound that the service has into its moment. */
export async function addToMoment(work: RecordingWork, copy: Copy): Promise<void> {
  try {
    await add(work, copy);
  } catch (failure) {
    work.check();
    const isSentAgain = hasWholeFile(copy) && isAssetLost(copy.asset!, failure);
    if (!isSentAgain || copy.retryRound > 0) throw failure;
    const uploadCheckpoint = newUploadCheckpoint();
    await work.update({ ...asWhole, asset: undefined, uploadCheckpoint, retryRound: 1 });
  }
}
