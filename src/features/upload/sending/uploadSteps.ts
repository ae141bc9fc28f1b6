import { isDiskFull } from '#base/isDiskFull.ts';
import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { recordingOfLiveAudio } from '../copies/consent.ts';
import { type Copy, isBeingCaptured } from '../copies/copy.ts';
import { keepInMemory, showProgress } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { uploadStatusOf } from '../copies/status.ts';
import { asWhole, goesInPieces } from '../copies/uploadStrategy.ts';
import { mayPassLater } from '../service/retryable.ts';
import { addToMoment, savedMomentIdOf } from './addToMoment.ts';
import { afterFailure } from './afterFailure.ts';
import { cutFile } from './cutFile.ts';
import { deleteLocalRecording, deleteWithUpload } from './discard.ts';
import { endPieces } from './endPieces.ts';
import { keepPiecesAsFile } from './keepPiecesAsFile.ts';
import { type NextStep, nextStep, nextTime, type NoStep } from './nextStep.ts';
import type { RecordingWork } from './recordingWork.ts';
import { sendPieces } from './sendPieces.ts';
import { sendWhole } from './sendWhole.ts';

/** Marks the live audio on this device as recovered, because the moment now has the same sound. */
function markLiveSoundRecovered(copy: Copy): void {
  const { ownerId, attachedMomentId, target, orphanedRecordingId, coversArchivedPcm } = copy;
  if (attachedMomentId === undefined) return;
  const recordingId = recordingOfLiveAudio(target?.fallback?.idempotencyKey);
  if (recordingId) markPcmRecovered(ownerId, recordingId, true);
  if (orphanedRecordingId && coversArchivedPcm) markPcmRecovered(ownerId, orphanedRecordingId);
}

/** Deletes a recording after its moment has received the sound. Throws if the device can't delete it yet. */
async function deleteSavedCopy(copy: Copy): Promise<void> {
  markLiveSoundRecovered(copy);
  await deleteLocalRecording(copy.localId);
}

/** Result of an attempt to deliver a recording to its moment. */
export interface Delivery {
  /**
   * PROCESSING: the service has all of the sound, and is joining the pieces. LATER: the next attempt starts by itself.
   */
  outcome: 'SAVED' | 'PROCESSING' | 'LATER' | 'ASKS_USER';
  /** Undefined if another window has added the recording to its moment. */
  momentId?: number;
  /** Error that has stopped the delivery. */
  failure?: unknown;
  /** When the next attempt starts. Undefined if that depends on another page, or on the network. */
  nextTime?: number;
}

/** Returns the copy, or undefined if the user's recording is no longer on this device. */
export async function readCopy(work: RecordingWork): Promise<Copy | undefined> {
  const copy = await work.after(recordings.get(work.localId));
  return copy && work.isFor(copy.ownerId) ? copy : undefined;
}

async function sendFile(work: RecordingWork, copy: Copy): Promise<void> {
  const { localId } = copy;
  keepInMemory(localId, { isSendingFile: true });
  showProgress(localId, 0);
  try {
    await sendWhole(work, copy);
  } finally {
    keepInMemory(localId, { isSendingFile: undefined });
  }
}

/** Runs the step. Returns whether the next step may follow at once. */
async function runStep(step: NextStep, work: RecordingWork, copy: Copy): Promise<boolean> {
  switch (step) {
    case 'DISCARD':
      // Then, `readCopy` throws, because the recording is still marked as being deleted.
      await deleteWithUpload(work.localId);
      return false;
    case 'DELETE_COPY':
      await deleteSavedCopy(copy);
      return true;
    case 'SEND_LONGER':
      await work.update({ asset: undefined, attachedMomentId: undefined, ...asWhole });
      return true;
    case 'ADD_TO_MOMENT':
      showProgress(work.localId, 1);
      await addToMoment(work, copy);
      return true;
    case 'SEND_PIECES':
      return sendPieces(work, copy);
    case 'END_PIECES':
      await endPieces(work, copy);
      return true;
    case 'SEND_WHOLE':
      await sendFile(work, copy);
      return true;
    case 'CUT':
      await cutFile(work, copy);
      return true;
  }
}

async function storeFailure(step: NextStep, work: RecordingWork, failure: unknown): Promise<void> {
  if (step === 'DELETE_COPY' || step === 'DISCARD') return;
  // The service will delete the uploaded pieces by itself, so go on with the whole file.
  if (step === 'END_PIECES' && !mayPassLater(failure)) return void (await work.update(asWhole));
  // If the whole file is being uploaded instead by now, the failure of the pieces doesn't matter.
  const isOver = (latest: Copy) => step === 'SEND_PIECES' && !goesInPieces(latest);
  const failed = await work.update((latest) =>
    isOver(latest) ? {} : afterFailure(latest, failure, navigator.onLine, work.hasServiceResponded),
  );
  // On a full disk, go on with the whole file. A page that still records keeps uploading pieces.
  if (!isBeingCaptured(failed) && isDiskFull(failure)) await keepPiecesAsFile(failed);
}

function resultOf(localId: string, step: NoStep, copy?: Copy, thrown?: unknown): Delivery {
  showProgress(localId);
  const momentId = copy?.attachedMomentId ?? savedMomentIdOf(localId);
  if (!copy) return { outcome: 'SAVED', momentId };
  const time = navigator.onLine ? nextTime(copy, Date.now()) : undefined;
  if (copy.attachedMomentId !== undefined) return { outcome: 'SAVED', momentId, nextTime: time };
  // If this delivery has thrown no error, report the error that an earlier delivery has stored.
  const isLeftToUser = ['question', 'failed'].includes(uploadStatusOf(copy));
  const storedFailure = isLeftToUser && copy.error ? new UserFacingError(copy.error) : undefined;
  const failure = thrown ?? storedFailure;
  if (step === 'ASKS_USER') return { outcome: step, failure };
  const isProcessing = copy.phase === 'FINALIZING';
  return { outcome: isProcessing ? 'PROCESSING' : 'LATER', failure, nextTime: time };
}

/** Limit for a recording whose steps would otherwise repeat for ever. */
const mostSteps = 20;

/**
 * Delivers a recording as far as possible now. With `isUrgentNow`, the first attempt doesn't wait for the delay after
 * the last failure.
 */
export async function runSteps(work: RecordingWork, isUrgentNow: boolean): Promise<Delivery> {
  const { localId } = work;
  let isUrgent = isUrgentNow;
  let failure: unknown;
  for (let taken = 0; taken < mostSteps; taken += 1) {
    const copy = await readCopy(work);
    const step = nextStep(copy, isUrgent ? Infinity : Date.now(), navigator.onLine);
    if (!copy || step === 'GONE' || step === 'LATER' || step === 'ASKS_USER')
      return resultOf(localId, step as NoStep, copy, failure);
    try {
      failure = undefined;
      if (!(await runStep(step, work, copy))) break;
    } catch (thrown) {
      work.check();
      if (isAbortError(thrown)) throw thrown;
      // Another window has uploaded or deleted the recording, so read the copy again.
      if (thrown instanceof RecordingOwnerChangedError) continue;
      failure = thrown;
      isUrgent = false;
      await storeFailure(step, work, thrown);
      // This failure isn't stored, so the loop would repeat the step at once.
      if (step === 'DELETE_COPY') break;
    }
  }
  return resultOf(localId, 'LATER', await readCopy(work), failure);
}
