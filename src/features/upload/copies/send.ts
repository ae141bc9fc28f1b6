import { holdLock } from '#base/locks.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import { uploadFailureMessage } from '../recording/failureMessage.ts';
import { mayPassLater } from '../recording/retryable.ts';
import {
  isVisible,
  largestRecoveryCopy,
  ownerGuard,
  publishNotices,
  copiesAtHand,
  runs,
} from './copies.ts';
import { change, findRecoveryIdForMoment, loadCopy } from './copiesOnDisk.ts';
import { recordingParts } from './recordingParts.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  parseRecordingRecovery,
  type RecordingUploadRecoveryRecord,
} from './records.ts';
import { storedCopies } from './copyDatabase.ts';
import { RecordingUploadRecoveryPendingError } from './register.ts';
import { pending, sendCopy } from './sendCopy.ts';

/** What another window has achieved for the copy. Whether that was all of it, so that the copy has left this device. */
async function isSentByOthers(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  if (!record.durable) return false;
  const stored = await storedCopies.get(record.recoveryId).catch(() => record);
  if (stored === undefined) return true;
  const known = parseRecordingRecovery(stored);
  if (known) {
    const { asset, attached, momentId, uploadCheckpoint } = known;
    Object.assign(record, { asset, attached, momentId, uploadCheckpoint });
  }
  return false;
}

/** Whoever has it sends the copy; the others wait. */
export const copyLock = (recoveryId: string): string => `vorlane-recording-copy:${recoveryId}`;

async function sendInTurn(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const release = await holdLock(copyLock(recoveryId));
  try {
    const record = copiesAtHand.get(recoveryId);
    if (!record || !(await isSentByOthers(record))) return await sendCopy(recoveryId, signal);
    copiesAtHand.delete(recoveryId);
    return true;
  } finally {
    release();
  }
}

async function run(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  try {
    return await sendInTurn(recoveryId, signal);
  } catch (failure) {
    const record = copiesAtHand.get(recoveryId);
    if (record && isCurrent() && !(failure instanceof RecordingUploadRecoveryPendingError)) {
      const goesOn = !navigator.onLine || mayPassLater(failure);
      await change(record, {
        progress: undefined,
        state: goesOn ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED',
        lastError: goesOn ? undefined : uploadFailureMessage(failure),
      });
      if (goesOn) recordingParts.lookAgain();
    }
    throw failure;
  }
}

/** Sends the longest copy of the recording. Whoever asks while it is being sent shares that upload. */
export function sendLongestCopy(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const asked = copiesAtHand.get(recoveryId);
  const record = asked && largestRecoveryCopy(asked);
  const id = record?.recoveryId ?? recoveryId;
  if (record && needsNewMomentConfirmation(record)) return Promise.resolve(false);
  const running = runs.get(id);
  if (running) return running;
  if (record && isVisible(record))
    Object.assign(record, { progress: record.asset ? 1 : 0, lastError: undefined });
  const started = run(id, signal).finally(() => {
    if (runs.get(id) !== started) return;
    runs.delete(id);
    const left = copiesAtHand.get(id);
    if (left && left.state !== 'MULTIPART_UPLOADING') left.progress = undefined;
    publishNotices();
  });
  runs.set(id, started);
  publishNotices();
  return started;
}

/** The user tries again. False when there is nothing to try. */
export async function retryRecordingUploadRecovery(
  recoveryId: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const record = copiesAtHand.get(recoveryId);
  if (!record || !isVisible(record) || isSentElsewhere(record)) return false;
  const mayRun =
    record.state === 'ACTION_REQUIRED' ||
    (record.state === 'WAITING_FOR_NETWORK' && navigator.onLine);
  return mayRun && sendLongestCopy(recoveryId, signal);
}

/** The page that made the copy sends it. Returns the moment that holds it then. */
export async function sendStandbyRecording(
  recoveryId: string,
  signal?: AbortSignal,
): Promise<number | undefined> {
  const record = await loadCopy(recoveryId);
  return (await sendLongestCopy(recoveryId, signal)) ? record?.momentId : undefined;
}

/** Sends the copy in place of its pieces, unless these have arrived already. */
export async function sendInsteadOfPieces(
  { recoveryId, segmentedLocalId, file }: RecordingUploadRecoveryRecord,
  signal?: AbortSignal,
): Promise<boolean> {
  // What is too long to be sent whole goes in new pieces, which replace these.
  if (file.size > MAX_DIRECT_UPLOAD_BYTES) return sendLongestCopy(recoveryId, signal);
  const left = await recordingParts.endUpload(segmentedLocalId!, signal, file.size);
  if (left === 'COMPLETED') return true;
  if (left === 'FINALIZING') throw pending(left);
  return sendLongestCopy(recoveryId, signal);
}

/** Sends what a moment waits for. */
export async function retryManagedRecordingUpload(
  momentId: number,
  signal?: AbortSignal,
): Promise<boolean> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  const record = recoveryId && (await loadCopy(recoveryId));
  if (!record) return false;
  const { segmentedLocalId, state, file } = record;
  const isSentInPieces = segmentedLocalId && !runs.has(recoveryId);
  if (isSentInPieces && file.size <= MAX_DIRECT_UPLOAD_BYTES) {
    // The recorder of this page is at it. A second upload would put the same sound into the moment twice.
    if (state === 'STANDBY') throw pending('UPLOADING');
    return sendInsteadOfPieces(record, signal);
  }
  return sendLongestCopy(recoveryId, signal);
}

/** Leaves the copy to the network: it is sent as soon as there is one. */
export async function deferDirectRecordingUploadForNetwork(recoveryId: string): Promise<boolean> {
  const record = copiesAtHand.get(recoveryId);
  if (!record || !isVisible(record) || record.segmentedLocalId || record.attached) return false;
  await change(record, {
    state: 'WAITING_FOR_NETWORK',
    progress: undefined,
    lastError: undefined,
  });
  recordingParts.lookAgain(0);
  return true;
}
