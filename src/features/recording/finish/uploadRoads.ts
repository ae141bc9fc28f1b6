import { isDiskFull } from '#base/isDiskFull.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import {
  endDirectRecordingUpload,
  markRecordingUploadRecoveryCloudProcessing,
} from '#features/upload/copies/marks.ts';
import { deferDirectRecordingUploadForNetwork } from '#features/upload/copies/send.ts';
import { uploadFailureMessage } from '#features/upload/recording/failureMessage.ts';
import {
  SegmentedRecordingCaptureError,
  SegmentedRecordingFinalizationPendingError,
} from '#features/upload/pieces/failures.ts';
import { isPermanentMultipartFailure } from '#features/upload/pieces/sending/multipart.ts';
import {
  isSegmentedRecordingUploadPending,
  recordingUploadNeedsUserAction,
} from '#features/upload/pieces/uploadFailures.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#i18n/texts.ts';
import { showFinishError, showFinishStage } from '#features/recorder/changes.ts';
import { endLocalCommit } from '#features/recorder/localCommits.ts';
import { completeRecordingUploadRecovery } from '#features/upload/copies/complete.ts';
import type { SegmentedRecordingFinish } from '#features/upload/pieces/capture/captureFinish.ts';
import { sendWholeFile } from './directRoad.ts';
import {
  clearFinishProgress,
  finishStopwatch,
  watchFinishUploadProgress,
} from './finishProgress.ts';
import { keepCopyOf, markRecordingSaved, type RecordingFinish } from './recordingFinish.ts';

/** Whether the pieces will never make the recording: some are missing, or the service takes none. */
const isForWholeFile = (failure: unknown): boolean =>
  failure instanceof SegmentedRecordingCaptureError || isPermanentMultipartFailure(failure);

/** Completes what was sent in pieces while it was recorded. Fails when the whole file has to be sent instead. */
async function completeInPieces(
  finish: RecordingFinish,
  pieces: SegmentedRecordingFinish,
): Promise<void> {
  const { take, handle, signal, commit, durationSec } = finish;
  const time = finishStopwatch();
  showFinishStage('assembling');
  watchFinishUploadProgress(pieces.localId, signal);
  // What the disk lacks the memory may have.
  const file = await pieces.localRecording().catch(() => undefined);
  time.note('assemble_local_file_ms');
  if (file?.size) await keepCopyOf(finish, file);
  time.note('persist_local_backup_ms');
  signal.throwIfAborted();

  showFinishStage('finalizing');
  const momentId = handle.momentId();
  const realtimeFinalized = handle.finalized();
  // From here on the sound may go into its moment.
  await pieces.setTarget(
    momentId === undefined
      ? { fallback: take.identity, realtimeFinalized }
      : { momentId, realtimeFinalized },
  );
  time.note('prepare_attachment_ms');
  signal.throwIfAborted();

  showFinishStage('uploading');
  const savedMomentId = await pieces.complete(signal);
  time.note('upload_and_attach_ms');
  time.report(durationSec);
  signal.throwIfAborted();
  if (finish.copy) await completeRecordingUploadRecovery(finish.copy.recoveryId);
  endLocalCommit(commit);
  markRecordingSaved(savedMomentId, finish);
}

async function save(finish: RecordingFinish): Promise<void> {
  const { pieces } = finish;
  if (!pieces) return sendWholeFile(finish);
  try {
    await completeInPieces(finish, pieces);
  } catch (failure) {
    if (failure instanceof SegmentedRecordingFinalizationPendingError) {
      if (finish.copy) await markRecordingUploadRecoveryCloudProcessing(finish.copy.recoveryId);
    } else if (isSegmentedRecordingUploadPending(failure)) await sendWholeFile(finish, failure);
    else if (isForWholeFile(failure)) await sendWholeFile(finish);
    else throw failure;
  }
}

/** A full disk has room again once the live session has let go of its sound. */
async function saveWithRoom(finish: RecordingFinish): Promise<void> {
  try {
    await save(finish);
  } catch (failure) {
    if (!isDiskFull(failure)) throw failure;
    await finish.handle.wait();
    finish.signal.throwIfAborted();
    await save(finish);
  }
}

/** Whatever is left on this device must be left to somebody: the network, or the user. */
async function leaveToSomebody({ copy, pieces }: RecordingFinish, failure: unknown): Promise<void> {
  reportUnexpectedError(failure);
  await pieces?.leave();
  if (copy && (!navigator.onLine || isNetworkFailure(failure)))
    if (await deferDirectRecordingUploadForNetwork(copy.recoveryId)) return;
  if (copy) await endDirectRecordingUpload(copy.recoveryId, failure);
  // Of a recording that nobody keeps a copy of, only this page can tell.
  if (!copy || recordingUploadNeedsUserAction(failure)) {
    const warning = copy?.durable ? '' : ` ${t('errors.recordingRecoveryStorageFailed')}`;
    showFinishError(uploadFailureMessage(failure) + warning);
  }
}

let underWay = 0;

/** Brings the recording into its moment, in the pieces that are there already or else as one file. */
export async function saveByUpload(finish: RecordingFinish): Promise<void> {
  underWay += 1;
  try {
    await saveWithRoom(finish);
  } catch (failure) {
    if (!finish.signal.aborted) await leaveToSomebody(finish, failure);
  } finally {
    underWay -= 1;
  }
  if (underWay === 0) clearFinishProgress();
}
