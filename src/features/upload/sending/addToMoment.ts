import { isRecord } from '#base/isRecord.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { addPendingSummary } from '#models/moments/pendingSummaries.ts';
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

/** Whether the service has lost a file that was already uploaded. */
function isAssetLost({ id }: MomentAsset, failure: unknown): boolean {
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) && metadata.asset_state === 'unavailable' && metadata.asset_id === String(id)
  );
}

/**
 * Stores that the moment has the recording. The moment's id also stays in memory for callers that still wait for it.
 */
export async function noteSaved(work: RecordingWork, momentId: number): Promise<void> {
  currentPeriod().savedMomentIds.set(work.localId, momentId);
  await work.update({ attachedMomentId: momentId });
}

/**
 * Creates the moment for a recording. For an import, the request names the uploaded file, so that the service
 * transcribes and summarizes it.
 */
async function makeMoment(work: RecordingWork, { target, asset }: Copy): Promise<number> {
  const fallback = target!.fallback!;
  const isImport = fallback.type === 'file';
  const momentId = await work.after(createRecordedMoment(fallback, isImport ? asset : undefined));
  if (isImport) addPendingSummary(momentId);
  await work.update({ target: { ...target, momentId } });
  return momentId;
}

async function add(work: RecordingWork, copy: Copy): Promise<void> {
  const { asset, target, filename } = copy;
  const isLeft = !currentPeriod().live.has(work.localId);
  const whole = { name: filename, size: asset!.size_bytes };
  try {
    const momentId = target!.momentId ?? (await makeMoment(work, copy));
    // A page that is now closed may have added the sound without updating the copy.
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

/** Adds the uploaded sound to its moment. */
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
