import { isRecord } from '#base/isRecord.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { addPendingSummary } from '#models/moments/pendingSummaries.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { isCapturedHere } from '../copies/captureClaim.ts';
import { hasWholeFile, type Copy } from '../copies/copy.ts';
import { periodState } from '../copies/period.ts';
import { asWhole, piecesReady } from '../copies/uploadStrategy.ts';
import { leaveDeletedMoment } from './lostMoment.ts';
import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from './recordedMoment.ts';
import type { RecordingWork } from './recordingWork.ts';
import { markAsUnsent } from './sendPieces.ts';

/** Whether the service has lost a file that was already uploaded. */
function isAssetLost({ id }: MomentAsset, failure: unknown): boolean {
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) && metadata.asset_state === 'unavailable' && metadata.asset_id === String(id)
  );
}

/** Ids of the moments to which this page has added recordings, keyed by recording id. */
const savedMomentIds = periodState(() => new Map<string, number>());

/** Returns the moment to which this page has added the recording. Works even after the copy was deleted. */
export const savedMomentIdOf = (localId: string): number | undefined =>
  savedMomentIds().get(localId);

/**
 * Recordings that are uploaded again because the service has lost their sound. If the service loses the sound once more,
 * another upload follows only when the user presses "Retry". Otherwise, the recording would be uploaded again and again.
 */
export const lostSoundIds = periodState(() => new Set<string>());

/**
 * Stores that the moment has the recording. The moment's id also stays in memory for callers that still wait for it.
 */
export async function noteSaved(work: RecordingWork, momentId: number): Promise<void> {
  savedMomentIds().set(work.localId, momentId);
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

/** Adds the sound to its moment, unless the moment has it already. Returns the moment's id. */
async function addSound(work: RecordingWork, copy: Copy, isLeft: boolean): Promise<number> {
  const { target, filename } = copy;
  const asset = copy.asset!;
  const momentId = target!.momentId ?? (await makeMoment(work, copy));
  // A page that is now closed may have added the sound without updating the copy.
  const whole = { name: filename, size: asset.size_bytes };
  if (isLeft && (await work.after(isInMoment(momentId, whole)))) return momentId;
  await work.checkStored();
  await work.after(addRecordedAudio(momentId, asset, target!.realtimeFinalized));
  return momentId;
}

/** Prepares another upload after the service has lost the sound. */
async function prepareNewUpload(work: RecordingWork, copy: Copy): Promise<void> {
  if (hasWholeFile(copy)) {
    const uploadCheckpoint = newUploadCheckpoint();
    await work.update({ ...asWhole, asset: undefined, uploadCheckpoint });
  } else {
    await markAsUnsent(work);
    await work.update({ ...piecesReady, asset: undefined });
  }
}

/** Adds the uploaded sound to its moment. If the service has lost the sound, prepares another upload. */
export async function addToMoment(work: RecordingWork, copy: Copy): Promise<void> {
  /** Whether the page that made the recording has finished with it or was closed. */
  const isLeft = !isCapturedHere(work.localId);
  try {
    await noteSaved(work, await addSound(work, copy, isLeft));
    // The page that makes a recording loads the new moment itself.
    if (isLeft) announceNewMoment();
  } catch (failure) {
    work.check();
    if (failure instanceof MomentGoneError) await leaveDeletedMoment(work);
    if (!isAssetLost(copy.asset!, failure)) throw failure;
    if (lostSoundIds().has(work.localId))
      throw Object.assign(failure as Error, { retryable: false });
    lostSoundIds().add(work.localId);
    await prepareNewUpload(work, copy);
  }
}
