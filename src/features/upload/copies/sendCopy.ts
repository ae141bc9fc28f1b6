/*
 * Brings one stored copy into its moment: shortens or uploads the file, creates the moment if
 * there is none, attaches the audio and then completes the copy. `sendCopy` is the entry and wraps
 * `send`, which saves each result in the record before the next step, so that a later try skips
 * what is done. After waiting, the steps check the owner guard, because the user may have changed
 * meanwhile. True means that the audio is in its moment, and false that this call did not bring it
 * there.
 */
import { baseMimeType } from '#base/baseMimeType.ts';
import { isRecord } from '#base/isRecord.ts';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { noteToSumUp } from '#models/moments/pendingSummaries.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { t } from '#i18n/texts.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { type AssetKind, newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from '../recordedMoment.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import { ownerGuard, copiesAtHand } from './copies.ts';
import { change, loadCopy } from './copiesOnDisk.ts';
import {
  rememberRecordingUploadCheckpoint,
  updateRecordingUploadRecoveryProgress,
} from './marks.ts';
import { recordingParts } from './recordingParts.ts';
import {
  type FallbackMoment,
  isSentElsewhere,
  needsNewMomentConfirmation,
  orphanedRecordingPrefix,
  type RecordingUploadRecoveryRecord,
} from './records.ts';
import { RecordingUploadRecoveryPendingError } from './register.ts';

/** Told to whoever asks for a recording that is on its way already. */
export const pending = (state: string) =>
  new RecordingUploadRecoveryPendingError(
    state === 'FINALIZING' ? t('recordingRecovery.finalizing') : t('recordingRecovery.resuming'),
  );

/**
 * Only 'COMPLETED' counts as sent. Any other state is thrown as a pending error, which callers can
 * tell from a real failure.
 */
async function sendInParts(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const state = await recordingParts.resumeMultipart(recoveryId, signal);
  if (state === 'COMPLETED') return true;
  throw pending(state);
}

const kindOf = (file: File, fallbackMoment?: FallbackMoment): AssetKind =>
  fallbackMoment?.type === 'file' ? assetFileRules.importKind(file) : 'audio';

const uploadAudio = (
  {
    recoveryId,
    file,
    fallbackMoment,
    durationSec,
    uploadCheckpoint,
  }: RecordingUploadRecoveryRecord,
  isCurrent: () => boolean,
  signal?: AbortSignal,
): Promise<MomentAsset> =>
  momentAssetsApi.uploadMomentAsset(file, kindOf(file, fallbackMoment), {
    signal,
    durationSec: durationSec || undefined,
    checkpoint: uploadCheckpoint,
    onProgress(fraction) {
      // Late progress of an aborted upload or an earlier user must not show up in the current
      // list.
      if (isCurrent() && !signal?.aborted)
        updateRecordingUploadRecoveryProgress(recoveryId, fraction);
    },
    async onCheckpoint(checkpoint) {
      // Throwing here, rather than returning, makes the upload's callback fail, so that no
      // checkpoint is stored after the user has changed.
      if (!isCurrent()) throw new DOMException('Recording owner session changed', 'AbortError');
      await rememberRecordingUploadCheckpoint(recoveryId, checkpoint);
    },
  });

/**
 * A file of exactly the limit is still sent whole. Once there is an asset, or the audio is
 * attached, the size no longer matters, as nothing has to be uploaded.
 */
const isTooLong = ({ asset, attached, file }: RecordingUploadRecoveryRecord): boolean =>
  !asset && !attached && file.size > MAX_DIRECT_UPLOAD_BYTES;

/** Raw sound cannot be sent in parts, and takes a tenth of the room in another form. */
async function shortenRawSound(
  record: RecordingUploadRecoveryRecord,
  signal?: AbortSignal,
): Promise<void> {
  if (!isTooLong(record) || baseMimeType(record.file.type) !== 'audio/wav') return;
  const { convertToMp3File } = await import('#features/microphone/audio/mp3File.ts');
  const file = await convertToMp3File(record.file, record.file.name, signal);
  // The old checkpoint belongs to the upload of the WAV file, whose bytes differ from those of the
  // new file, so it can't be continued.
  await change(record, { file, uploadCheckpoint: newUploadCheckpoint() });
}

/** The user says whether the copy becomes another moment. */
async function leaveDeletedMoment(record: RecordingUploadRecoveryRecord): Promise<void> {
  const { file, createdAt, recoveryId, fallbackMoment } = record;
  const title = nameWithoutExtension(file.name);
  const moment = fallbackMoment ?? { title, occurredAt: new Date(createdAt).toISOString() };
  // The key is derived from the recovery id, so repeated attempts to create the replacement moment
  // carry the same key.
  const idempotencyKey = orphanedRecordingPrefix + recoveryId;
  const changes = { momentId: undefined, fallbackMoment: { ...moment, idempotencyKey } };
  // With `momentId` gone and the confirmation false, the copy waits for the user's answer.
  // `realtimeFinalized` described the deleted moment, so it is reset too.
  await change(record, { ...changes, newMomentConfirmed: false, realtimeFinalized: false });
}

/** The pieces may have arrived without a note of it: another window knew of no copy, or the disk was full by then. */
const haveArrived = async ({ segmentedLocalId, momentId, file }: RecordingUploadRecoveryRecord) =>
  segmentedLocalId !== undefined && momentId !== undefined && isInMoment(momentId, file);

/** Asks for the moment in the words of the lost page, which may have been heard: then there is one already. */
async function finishImport(
  recoveryId: string,
  moment: FallbackMoment,
  asset: MomentAsset,
): Promise<boolean> {
  const isCurrent = ownerGuard();
  // The asset is passed along with the new moment, so an import needs no separate
  // `addRecordedAudio`.
  const momentId = await createRecordedMoment(moment, asset);
  if (!isCurrent()) return false;
  noteToSumUp(momentId);
  await completeRecordingUploadRecovery(recoveryId);
  announceNewMoment();
  return true;
}

/** Goes on from wherever the last try ended. */
async function send(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  const record = await loadCopy(recoveryId);
  if (!record || !isCurrent() || needsNewMomentConfirmation(record)) return false;
  await shortenRawSound(record, signal);
  // Checked after the conversion, since a shortened file may now fit into a direct upload.
  if (isTooLong(record)) return sendInParts(recoveryId, signal);
  if (isSentElsewhere(record)) return false;
  // If the audio is in the moment already, only the completion is left. Uploading again would add
  // the same sound twice.
  if (record.attached || (await haveArrived(record))) {
    await completeRecordingUploadRecovery(recoveryId);
    return true;
  }

  const asset = record.asset ?? (await uploadAudio(record, isCurrent, signal));
  if (!isCurrent()) return false;
  // Saved before the audio is attached: if a later step fails, the next try reuses the asset
  // instead of uploading the file again.
  if (!record.asset) await change(record, { asset });
  signal?.throwIfAborted();

  const { fallbackMoment, momentId: known } = record;
  if (known === undefined) {
    if (!fallbackMoment || !isCurrent()) return false;
    if (fallbackMoment.type === 'file') return finishImport(recoveryId, fallbackMoment, asset);
    const momentId = await createRecordedMoment(fallbackMoment);
    if (!isCurrent()) return false;
    // The steps below read `momentId` from the record, so they rely on `change` updating it in
    // place.
    await change(record, { momentId });
    // The first check could not look for pieces without a moment id. Now that there is one, the
    // moment may turn out to hold the audio already.
    if (await haveArrived(record)) {
      await completeRecordingUploadRecovery(recoveryId);
      return true;
    }
  }
  if (!isCurrent()) return false;
  try {
    await addRecordedAudio(record.momentId!, asset, record.realtimeFinalized);
  } catch (failure) {
    // The failure is rethrown even after the copy has been detached from the deleted moment, so
    // the caller still learns that this attempt did not succeed.
    if (failure instanceof MomentGoneError && isCurrent()) await leaveDeletedMoment(record);
    throw failure;
  }
  if (!isCurrent()) return false;
  // Stored before the completion. If that fails, the next try finds `attached` and goes straight
  // to completing.
  await change(record, { attached: true });
  await completeRecordingUploadRecovery(recoveryId);
  if (known === undefined) announceNewMoment();
  return true;
}

/** Whether the service no longer has the file that it once took. */
function hasLostAsset(record: RecordingUploadRecoveryRecord, failure: unknown): boolean {
  // The ids are compared as strings, because the error body carries `asset_id` as text. An empty
  // file is excluded, as there would be nothing to upload again.
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) &&
    metadata.asset_state === 'unavailable' &&
    record.asset !== undefined &&
    metadata.asset_id === String(record.asset.id) &&
    record.file.size > 0
  );
}

/** Brings the copy into its moment, and its file to the service once more where that has lost it. */
export async function sendCopy(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  try {
    return await send(recoveryId, signal);
  } catch (failure) {
    const record = copiesAtHand.get(recoveryId);
    if (!record || !isCurrent() || !hasLostAsset(record, failure)) throw failure;
    // Without the asset and with a fresh checkpoint, `send` uploads the file anew but keeps a
    // known `momentId`. This happens once per call: a second failure goes to the caller.
    await change(record, { asset: undefined, uploadCheckpoint: newUploadCheckpoint() });
    return isCurrent() && send(recoveryId, signal);
  }
}
