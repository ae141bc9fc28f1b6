import { isRecord } from '#base/isRecord.ts';
import { momentAssetsApi } from '#records/assets/api.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#records/assets/uploadErrors.ts';
import type { MomentAsset } from '#records/moments/moment.ts';
import { t } from '#texts/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorBody, isNetworkFailure } from '#transport/failures/errors.ts';
import { newUploadCheckpoint } from '#records/assets/uploadOptions.ts';
import { addRecordedAudio, createRecordedMoment } from '../recordedMoment.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import {
  rememberRecordingUploadCheckpoint,
  updateRecordingUploadRecoveryProgress,
} from './marks.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from './records.ts';
import { recordingParts } from './recordingParts.ts';
import { RecordingUploadRecoveryPendingError } from './register.ts';
import {
  change,
  currentOwnerId,
  findRecoveryIdForMoment,
  isVisible,
  largestRecoveryCopy,
  loadRecovery,
  ownerGuard,
  publishNotices,
  recoveries,
  registrations,
  runs,
} from './shelf.ts';

const pending = (state: string) =>
  new RecordingUploadRecoveryPendingError(
    state === 'FINALIZING' ? t('recordingRecovery.finalizing') : t('recordingRecovery.resuming'),
  );

async function sendInParts(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const state = await recordingParts.resumeMultipart(recoveryId, signal);
  if (state === 'COMPLETED') return true;
  throw pending(state);
}

const uploadAudio = (
  { recoveryId, file, durationSec, uploadCheckpoint }: RecordingUploadRecoveryRecord,
  isCurrent: () => boolean,
  signal?: AbortSignal,
): Promise<MomentAsset> =>
  momentAssetsApi.uploadMomentAsset(file, 'audio', {
    signal,
    durationSec: durationSec || undefined,
    checkpoint: uploadCheckpoint,
    onProgress(fraction) {
      if (isCurrent() && !signal?.aborted)
        updateRecordingUploadRecoveryProgress(recoveryId, fraction);
    },
    async onCheckpoint(checkpoint) {
      if (!isCurrent()) throw new DOMException('Recording owner session changed', 'AbortError');
      await rememberRecordingUploadCheckpoint(recoveryId, checkpoint);
    },
  });

/** Brings the copy into its moment, from wherever the last try ended. */
async function send(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  const record = await loadRecovery(recoveryId);
  if (!record || !isCurrent() || needsNewMomentConfirmation(record)) return false;
  if (!record.asset && !record.attached && record.file.size > MAX_DIRECT_UPLOAD_BYTES)
    return sendInParts(recoveryId, signal);
  if (isSentElsewhere(record)) return false;
  if (record.attached) {
    await completeRecordingUploadRecovery(recoveryId);
    return true;
  }

  const asset = record.asset ?? (await uploadAudio(record, isCurrent, signal));
  if (!isCurrent()) return false;
  if (!record.asset) await change(record, { asset });
  signal?.throwIfAborted();

  const { fallbackMoment } = record;
  if (record.momentId === undefined) {
    if (!fallbackMoment || !isCurrent()) return false;
    const momentId = await createRecordedMoment(fallbackMoment);
    if (!isCurrent()) return false;
    await change(record, { momentId });
  }
  if (!isCurrent()) return false;
  await addRecordedAudio(record.momentId!, asset, record.realtimeFinalized);
  if (!isCurrent()) return false;
  await change(record, { attached: true });
  await completeRecordingUploadRecovery(recoveryId);
  return true;
}

/** Whether the service no longer has the file that it once took. */
function hasLostAsset(record: RecordingUploadRecoveryRecord, failure: unknown): boolean {
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) &&
    metadata.asset_state === 'unavailable' &&
    record.asset !== undefined &&
    metadata.asset_id === String(record.asset.id) &&
    record.file.size > 0
  );
}

async function sendAgainIfLost(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  try {
    return await send(recoveryId, signal);
  } catch (failure) {
    const record = recoveries.get(recoveryId);
    if (!record || !isCurrent() || !hasLostAsset(record, failure)) throw failure;
    await change(record, { asset: undefined, uploadCheckpoint: newUploadCheckpoint() });
    return isCurrent() && send(recoveryId, signal);
  }
}

/** The service may be out of reach although there is a network. */
const nextTryMs = 30_000;

async function run(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  try {
    return await sendAgainIfLost(recoveryId, signal);
  } catch (failure) {
    const record = recoveries.get(recoveryId);
    if (record && isCurrent() && !(failure instanceof RecordingUploadRecoveryPendingError)) {
      const waited = record.manualUploadState === 'WAITING_FOR_NETWORK';
      // The network will come back, and the upload goes on with it.
      const waits = !navigator.onLine || (waited && isNetworkFailure(failure));
      if (waits && navigator.onLine) setTimeout(() => void retryWaitingRecoveries(), nextTryMs);
      await change(record, {
        progress: undefined,
        manualUploadState: waits ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED',
        lastError: waits ? undefined : errorMessage(failure),
      });
    }
    throw failure;
  }
}

/** Sends the longest copy of the recording. Whoever asks while it is being sent shares that upload. */
function upload(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const asked = recoveries.get(recoveryId);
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
    const left = recoveries.get(id);
    if (left && !left.multipartUploading) left.progress = undefined;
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
  const record = recoveries.get(recoveryId);
  if (!record || !isVisible(record) || isSentElsewhere(record)) return false;
  const state = record.manualUploadState;
  const mayRun =
    state === 'ACTION_REQUIRED' || (state === 'WAITING_FOR_NETWORK' && navigator.onLine);
  return mayRun && upload(recoveryId, signal);
}

/** The page that made the copy sends it. Gives the moment that holds it then. */
export async function sendStandbyRecording(
  recoveryId: string,
  signal?: AbortSignal,
): Promise<number | undefined> {
  const record = await loadRecovery(recoveryId);
  return (await upload(recoveryId, signal)) ? record?.momentId : undefined;
}

/** Sends what a moment waits for. */
export async function retryManagedRecordingUpload(
  momentId: number,
  signal?: AbortSignal,
): Promise<boolean> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  const record = recoveryId && (await loadRecovery(recoveryId));
  if (!record) return false;
  const { segmentedLocalId, manualUploadState, file } = record;
  const isSentInPieces = segmentedLocalId && !runs.has(recoveryId);
  if (isSentInPieces && file.size <= MAX_DIRECT_UPLOAD_BYTES) {
    // The recorder of this page is at it. A second upload would put the same sound into the moment twice.
    if (manualUploadState === 'STANDBY') throw pending('UPLOADING');
    const state = await recordingParts.endUpload(segmentedLocalId, signal, file.size);
    if (state === 'COMPLETED') return true;
    if (state === 'FINALIZING') throw pending(state);
  }
  return upload(recoveryId, signal);
}

/** One after another, as long as the owner stays. Failures show at the copies. */
export async function uploadInTurn(
  records: RecordingUploadRecoveryRecord[],
  mayRun: (record: RecordingUploadRecoveryRecord) => boolean = () => true,
): Promise<void> {
  const isCurrent = ownerGuard();
  for (const record of records) {
    if (!isCurrent()) return;
    if (recoveries.get(record.recoveryId) === record && mayRun(record))
      await upload(record.recoveryId).catch(() => {});
  }
}

/** Sends what waits for the network. */
export const retryWaitingRecoveries = (): Promise<void> =>
  uploadInTurn(
    [...recoveries.values()].filter(({ ownerId }) => ownerId === currentOwnerId()),
    (record) =>
      navigator.onLine &&
      record.manualUploadState === 'WAITING_FOR_NETWORK' &&
      largestRecoveryCopy(record) === record &&
      !registrations.has(record.recoveryId) &&
      !isSentElsewhere(record),
  );

globalThis.addEventListener?.('online', () => void retryWaitingRecoveries());

/** Leaves the copy to the network: it is sent as soon as there is one. */
export async function deferDirectRecordingUploadForNetwork(recoveryId: string): Promise<boolean> {
  const record = recoveries.get(recoveryId);
  if (!record || !isVisible(record) || record.segmentedLocalId || record.attached) return false;
  await change(record, {
    manualUploadState: 'WAITING_FOR_NETWORK',
    progress: undefined,
    lastError: undefined,
  });
  void retryWaitingRecoveries();
  return true;
}
