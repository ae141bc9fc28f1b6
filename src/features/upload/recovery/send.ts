/*
 * Brings a saved copy of a recording into its moment, as one upload or in parts when it is too
 * large for that. Most ways in lead to `sendRecovery`, which keeps one promise per copy in `runs`;
 * below it, `run` records failures, `sendInTurn` holds a lock across windows and `send` does the
 * steps. These are uploading the file, creating a moment if there is none, and attaching the
 * audio. The result of each is put on the record before the next begins, so that a later try skips
 * what is done. Work that outlasts its owner's session stops at the checks of `ownerGuard`.
 */
import { baseMimeType } from '#base/baseMimeType.ts';
import { isRecord } from '#base/isRecord.ts';
import { holdLock } from '#base/locks.ts';
import { momentsApi } from '#records/moments/api.ts';
import { momentAssetsApi } from '#records/assets/api.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#records/assets/uploadErrors.ts';
import type { MomentAsset } from '#records/moments/moment.ts';
import { t } from '#texts/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { newUploadCheckpoint } from '#records/assets/uploadOptions.ts';
import { addRecordedAudio, createRecordedMoment, MomentGoneError } from '../recordedMoment.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import {
  rememberRecordingUploadCheckpoint,
  updateRecordingUploadRecoveryProgress,
} from './marks.ts';
import {
  isSentElsewhere,
  needsNewMomentConfirmation,
  orphanedRecordingPrefix,
  parseRecordingRecovery,
  type RecordingUploadRecoveryRecord,
} from './records.ts';
import { storedRecoveries } from './recoveryDatabase.ts';
import { mayPassLater } from '../recording/retryable.ts';
import { recordingParts } from './recordingParts.ts';
import { RecordingUploadRecoveryPendingError } from './register.ts';
import { change, findRecoveryIdForMoment, loadRecovery } from './copiesOnDisk.ts';
import {
  isVisible,
  largestRecoveryCopy,
  ownerGuard,
  publishNotices,
  recoveries,
  runs,
} from './copies.ts';

/**
 * Thrown where the outcome is still open. `run` knows this type and leaves the state of the record
 * as it is, instead of marking a failure.
 */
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
    // A rejection here keeps the checkpoint of one owner from being written after another has
    // taken over.
    async onCheckpoint(checkpoint) {
      if (!isCurrent()) throw new DOMException('Recording owner session changed', 'AbortError');
      await rememberRecordingUploadCheckpoint(recoveryId, checkpoint);
    },
  });

/**
 * Size no longer matters once there is an asset or the audio is attached, because the file need
 * not be uploaded again.
 */
const isTooLong = ({ asset, attached, file }: RecordingUploadRecoveryRecord): boolean =>
  !asset && !attached && file.size > MAX_DIRECT_UPLOAD_BYTES;

/** Raw sound cannot be sent in parts, and takes a tenth of the room in another form. */
async function shortenRawSound(
  record: RecordingUploadRecoveryRecord,
  signal?: AbortSignal,
): Promise<void> {
  if (!isTooLong(record) || baseMimeType(record.file.type) !== 'audio/wav') return;
  const { convertToMp3File } = await import('#features/recorder/audio/mp3File.ts');
  const file = await convertToMp3File(record.file, record.file.name, signal);
  // The old checkpoint belongs to the bytes of the unconverted file, so both are replaced
  // together. The record is changed in place, which is why `send` can measure it anew right
  // afterwards.
  await change(record, { file, uploadCheckpoint: newUploadCheckpoint() });
}

/** The user says whether the copy becomes another moment. */
async function leaveDeletedMoment(record: RecordingUploadRecoveryRecord): Promise<void> {
  const { file, createdAt, recoveryId, fallbackMoment } = record;
  // Cuts only the last extension: "talk.v2.webm" becomes "talk.v2".
  const title = file.name.replace(/\.[^.]*$/, '');
  const moment = fallbackMoment ?? { title, occurredAt: new Date(createdAt).toISOString() };
  // Derived from the id of the copy, so that it comes out the same however often this runs. It
  // replaces a key that the fallback moment already had.
  const idempotencyKey = orphanedRecordingPrefix + recoveryId;
  const changes = { momentId: undefined, fallbackMoment: { ...moment, idempotencyKey } };
  await change(record, { ...changes, newMomentConfirmed: false, realtimeFinalized: false });
}

/** Another window may have sent the pieces without knowing of the copy, which only this one had in mind. */
async function isInMoment({ segmentedLocalId, momentId, file }: RecordingUploadRecoveryRecord) {
  if (!segmentedLocalId || momentId === undefined) return false;
  if (await recordingParts.areHere(segmentedLocalId)) return false;
  // A failed request counts as not found: the copy is then uploaded rather than taken for sent. A
  // match rests on the size in bytes alone.
  const moment = await momentsApi.getMoment(momentId).catch(() => undefined);
  return moment?.sources.some((source) => source.size_bytes === file.size) === true;
}

/** Brings the copy into its moment, from wherever the last try ended. */
async function send(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const isCurrent = ownerGuard();
  const record = await loadRecovery(recoveryId);
  if (!record || !isCurrent() || needsNewMomentConfirmation(record)) return false;
  await shortenRawSound(record, signal);
  if (isTooLong(record)) return sendInParts(recoveryId, signal);
  if (isSentElsewhere(record)) return false;
  if (record.attached || (await isInMoment(record))) {
    await completeRecordingUploadRecovery(recoveryId);
    return true;
  }

  const asset = record.asset ?? (await uploadAudio(record, isCurrent, signal));
  if (!isCurrent()) return false;
  // Saved before anything else can fail, so that the next try attaches this asset instead of
  // uploading again. The check for an abort comes after it for the same reason.
  if (!record.asset) await change(record, { asset });
  signal?.throwIfAborted();

  const { fallbackMoment } = record;
  if (record.momentId === undefined) {
    if (!fallbackMoment || !isCurrent()) return false;
    const momentId = await createRecordedMoment(fallbackMoment);
    if (!isCurrent()) return false;
    // Sets `momentId` on this same record, which the call below relies on. Saved before the audio
    // is added, so that a failure there does not lead to a second moment on the next try.
    await change(record, { momentId });
  }
  if (!isCurrent()) return false;
  try {
    await addRecordedAudio(record.momentId!, asset, record.realtimeFinalized);
  } catch (failure) {
    // The failure is still thrown on after the record has been detached from its moment, so `run`
    // also sets the state and the error to show.
    if (failure instanceof MomentGoneError && isCurrent()) await leaveDeletedMoment(record);
    throw failure;
  }
  if (!isCurrent()) return false;
  // Marked before the cleanup: if that is interrupted, the next try finds `attached` and goes
  // straight to completing.
  await change(record, { attached: true });
  await completeRecordingUploadRecovery(recoveryId);
  return true;
}

/** Whether the service no longer has the file that it once took. */
function hasLostAsset(record: RecordingUploadRecoveryRecord, failure: unknown): boolean {
  // The failure must name the asset of this very record. The ids are compared as text, so 42
  // matches "42". An empty file is left out, as there would be nothing to upload again.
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
    // Without its asset and with a fresh checkpoint, the record makes `send` upload from the
    // start. This happens once per call: a failure of the second try goes to the caller.
    await change(record, { asset: undefined, uploadCheckpoint: newUploadCheckpoint() });
    return isCurrent() && send(recoveryId, signal);
  }
}

/** What another window has achieved for the copy. Whether that was all of it, so that the copy has left this device. */
async function isSentByOthers(record: RecordingUploadRecoveryRecord): Promise<boolean> {
  // A copy that was never stored is missing from the disk anyway, so its absence there would prove
  // nothing.
  if (!record.durable) return false;
  // A failed read yields the record itself, so that only a copy truly gone from the disk counts as
  // sent.
  const stored = await storedRecoveries.get(record.recoveryId).catch(() => record);
  if (stored === undefined) return true;
  const known = parseRecordingRecovery(stored);
  if (known) {
    const { asset, attached, momentId, uploadCheckpoint } = known;
    // Undefined values are taken over too, so an asset that another window has dropped is dropped
    // here as well. The file and the state stay those of this window.
    Object.assign(record, { asset, attached, momentId, uploadCheckpoint });
  }
  return false;
}

/** One window at a time sends a copy. */
async function sendInTurn(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const release = await holdLock(`vorlane-recording-copy:${recoveryId}`);
  try {
    // Looked up only now, since waiting for the lock may have taken long. The upload below is
    // awaited inside the `try`; returned without that, it would go on after the lock had been
    // released.
    const record = recoveries.get(recoveryId);
    if (!record || !(await isSentByOthers(record)))
      return await sendAgainIfLost(recoveryId, signal);
    recoveries.delete(recoveryId);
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
    const record = recoveries.get(recoveryId);
    if (record && isCurrent() && !(failure instanceof RecordingUploadRecoveryPendingError)) {
      // While offline, whatever the failure was, the copy waits for the network. Otherwise the
      // kind of failure decides whether it waits or the user has to act.
      const goesOn = !navigator.onLine || mayPassLater(failure);
      await change(record, {
        progress: undefined,
        state: goesOn ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED',
        lastError: goesOn ? undefined : errorMessage(failure),
      });
      if (goesOn) recordingParts.lookAgain();
    }
    throw failure;
  }
}

/** Sends the longest copy of the recording. Whoever asks while it is being sent shares that upload. */
export function sendRecovery(recoveryId: string, signal?: AbortSignal): Promise<boolean> {
  const asked = recoveries.get(recoveryId);
  const record = asked && largestRecoveryCopy(asked);
  // An id that is not in memory is passed on as it is, and `send` loads it from the disk.
  const id = record?.recoveryId ?? recoveryId;
  if (record && needsNewMomentConfirmation(record)) return Promise.resolve(false);
  const running = runs.get(id);
  // A later caller's signal has no effect: the upload listens to the signal of whoever started it.
  // Nothing is awaited between this check and `runs.set`, so two callers cannot both start one.
  if (running) return running;
  if (record && isVisible(record))
    Object.assign(record, { progress: record.asset ? 1 : 0, lastError: undefined });
  const started = run(id, signal).finally(() => {
    // The entry may have been removed or replaced meanwhile, and a newer upload must keep its own
    // entry and progress.
    if (runs.get(id) !== started) return;
    runs.delete(id);
    const left = recoveries.get(id);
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
  const record = recoveries.get(recoveryId);
  if (!record || !isVisible(record) || isSentElsewhere(record)) return false;
  const mayRun =
    record.state === 'ACTION_REQUIRED' ||
    (record.state === 'WAITING_FOR_NETWORK' && navigator.onLine);
  return mayRun && sendRecovery(recoveryId, signal);
}

/** The page that made the copy sends it. Gives the moment that holds it then. */
export async function sendStandbyRecording(
  recoveryId: string,
  signal?: AbortSignal,
): Promise<number | undefined> {
  const record = await loadRecovery(recoveryId);
  // The moment is read after sending, because `send` may have created it and set it on this same
  // object.
  return (await sendRecovery(recoveryId, signal)) ? record?.momentId : undefined;
}

/** Sends the copy in place of its pieces, unless these have arrived already. */
export async function sendInsteadOfPieces(
  { recoveryId, segmentedLocalId, file }: RecordingUploadRecoveryRecord,
  signal?: AbortSignal,
): Promise<boolean> {
  // What is too long to be sent whole goes in new pieces, which replace these.
  if (file.size > MAX_DIRECT_UPLOAD_BYTES) return sendRecovery(recoveryId, signal);
  // Ends the upload in pieces first, so that the sound does not arrive by both ways. The caller
  // must make sure that `segmentedLocalId` is set.
  const left = await recordingParts.endUpload(segmentedLocalId!, signal, file.size);
  if (left === 'COMPLETED') return true;
  if (left === 'FINALIZING') throw pending(left);
  return sendRecovery(recoveryId, signal);
}

/** Sends what a moment waits for. */
export async function retryManagedRecordingUpload(
  momentId: number,
  signal?: AbortSignal,
): Promise<boolean> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  const record = recoveryId && (await loadRecovery(recoveryId));
  if (!record) return false;
  const { segmentedLocalId, state, file } = record;
  // If the copy itself is already being sent, `sendRecovery` below joins that upload instead of
  // ending the pieces.
  const isSentInPieces = segmentedLocalId && !runs.has(recoveryId);
  if (isSentInPieces && file.size <= MAX_DIRECT_UPLOAD_BYTES) {
    // The recorder of this page is at it. A second upload would put the same sound into the moment twice.
    if (state === 'STANDBY') throw pending('UPLOADING');
    return sendInsteadOfPieces(record, signal);
  }
  return sendRecovery(recoveryId, signal);
}

/** Leaves the copy to the network: it is sent as soon as there is one. */
export async function deferDirectRecordingUploadForNetwork(recoveryId: string): Promise<boolean> {
  const record = recoveries.get(recoveryId);
  if (!record || !isVisible(record) || record.segmentedLocalId || record.attached) return false;
  // The result is not looked at: even if the disk refuses the change, the copy in memory waits for
  // the network.
  await change(record, {
    state: 'WAITING_FOR_NETWORK',
    progress: undefined,
    lastError: undefined,
  });
  recordingParts.lookAgain(0);
  return true;
}
