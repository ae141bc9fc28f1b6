import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import { showFinishError, showFinishStage, showSound } from '#features/recorderState/changes.ts';
import { isIOSNativeAudioMime } from '#features/recorderState/isIOSNativeAudioMime.ts';
import { endLocalCommit } from '#features/recorderState/localCommits.ts';
import { RecordingOwnerChangedError } from '#features/upload/copies/failures.ts';
import { setTarget } from '#features/upload/copies/keepFile.ts';
import { onDelivery, untilDelivered } from '#features/upload/sending/deliver.ts';
import type { Delivery } from '#features/upload/sending/uploadSteps.ts';
import { uploadFailureMessage } from '#features/upload/service/failureMessage.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { discardNativeCopy } from '../take/preserveRecording.ts';
import { clearFinishProgress, watchFinishUploadProgress } from './finishProgress.ts';
import { keepCopyOf, markRecordingSaved, type RecordingFinish } from './recordingFinish.ts';

/** Measures how long each step of saving a recording takes, and reports the times to telemetry. */
function finishStopwatch() {
  const timings: Record<string, number> = {};
  let since = performance.now();
  return {
    note(step: string): void {
      timings[step] = Math.round(performance.now() - since);
      since = performance.now();
    },
    report(recordedSeconds: number): void {
      const total = Object.values(timings).reduce((sum, spent) => sum + spent, 0);
      const details = { ...timings, recorded_seconds: recordedSeconds, total_ms: total };
      console.warn('[recording-finish]', details);
      reportClientErrorThrottled('recording-finish', 'segmented_finish_timing', details);
    },
  };
}

/**
 * Returns the recording in a format that every device plays: AAC, or else converted to MP3. If the conversion fails,
 * returns the original file.
 */
async function playable(file: File, signal: AbortSignal): Promise<File> {
  if (isIOSNativeAudioMime(file.type)) return file;
  try {
    return await convertToMp3File(file, file.name, signal);
  } catch {
    return file;
  }
}

/** Stores the whole file on this device. If the recording was also uploaded in pieces, an error is only reported. */
async function keepWholeFile(finish: RecordingFinish): Promise<void> {
  const { take, signal, pieces } = finish;
  try {
    const file = await take.copies.wholeFile();
    await keepCopyOf(finish, pieces ? file : await playable(file, signal));
    if (finish.keptFile!.durable) discardNativeCopy(take);
  } catch (failure) {
    if (!pieces) throw failure;
    reportUnexpectedError(failure);
  }
}

/** Assigns the sound to its moment. Before this call, the upload adds no sound to a moment. */
async function assignMoment({
  take,
  transcription,
  pieces,
  keptFile,
}: RecordingFinish): Promise<void> {
  const momentId = transcription.momentId();
  const realtimeFinalized = transcription.finalized();
  const target = { momentId, fallback: take.identity, realtimeFinalized };
  await (pieces ? pieces.setTarget(target) : setTarget(keptFile!.localId, target));
}

/**
 * Shows when the service has received all of the sound. This may be long after the recorder has stopped waiting for the
 * upload.
 */
function showArrival({ transcription, signal }: RecordingFinish, localId: string): void {
  const stop = onDelivery((deliveredId, { outcome, momentId }) => {
    if (deliveredId !== localId || outcome === 'LATER' || outcome === 'ASKS_USER') return;
    const reachedId = outcome === 'PROCESSING' ? transcription.momentId() : momentId;
    if (reachedId !== undefined) showSound({ momentId: reachedId });
    if (reachedId !== undefined || outcome === 'SAVED') stop();
  });
  signal.addEventListener('abort', stop);
}

async function send(finish: RecordingFinish): Promise<Delivery> {
  const { signal, durationSec, pieces } = finish;
  const time = finishStopwatch();
  showFinishStage('assembling');
  await keepWholeFile(finish);
  time.note('persist_local_backup_ms');
  signal.throwIfAborted();

  showFinishStage('finalizing');
  await assignMoment(finish);
  time.note('prepare_attachment_ms');
  signal.throwIfAborted();

  showFinishStage('uploading');
  const localId = pieces?.localId ?? finish.keptFile!.localId;
  watchFinishUploadProgress(localId, signal);
  showArrival(finish, localId);
  const delivery = await (pieces?.complete(signal) ?? untilDelivered(localId, signal));
  time.note('upload_and_attach_ms');
  time.report(durationSec);
  signal.throwIfAborted();
  return delivery;
}

/** Shows why a recording could not be saved, and warns the user if this device has no safe copy of it. */
function showFailure({ keptFile }: RecordingFinish, failure: unknown): void {
  reportUnexpectedError(failure);
  const warning = keptFile?.durable ? '' : ` ${t('errors.recordingRecoveryStorageFailed')}`;
  showFinishError(uploadFailureMessage(failure) + warning);
}

async function save(finish: RecordingFinish): Promise<void> {
  const { outcome, failure, momentId = finish.transcription.momentId() } = await send(finish);
  if (outcome === 'SAVED') {
    endLocalCommit(finish.commit);
    // An earlier attempt to delete the phone's own copy may have failed.
    discardNativeCopy(finish.take);
  }
  if (outcome === 'ASKS_USER') return showFailure(finish, failure);
  if (momentId !== undefined) markRecordingSaved(momentId, finish);
  if (outcome === 'LATER') showSound('waits here');
}

let underWay = 0;

/** Uploads a recording to its moment. If this takes too long, the upload continues in the background. */
export async function saveByUpload(finish: RecordingFinish): Promise<void> {
  underWay += 1;
  try {
    await save(finish);
  } catch (failure) {
    if (!finish.signal.aborted) {
      await finish.pieces?.stopWaiting();
      // If the user has deleted the recording during the upload, there is no failure to show.
      if (!(failure instanceof RecordingOwnerChangedError)) showFailure(finish, failure);
    }
  } finally {
    underWay -= 1;
  }
  if (underWay === 0) clearFinishProgress();
}
