import { MAX_DIRECT_UPLOAD_BYTES } from '#records/assets/uploadErrors.ts';
import {
  endDirectRecordingUpload,
  markRecordingUploadRecoveryCloudProcessing,
  setRecordingUploadRecoveryMoment,
} from '#features/upload/copies/marks.ts';
import {
  deferDirectRecordingUploadForNetwork,
  sendStandbyRecording,
} from '#features/upload/copies/send.ts';
import { prepareSegmentedRecordingDirectFallback } from '#features/upload/pieces/sending/directFallback.ts';
import { endLocalCommit } from '#features/recorder/localCommits.ts';
import { discardNativeCopy } from '../take/preserveRecording.ts';
import { type RecordingFinish, markRecordingSaved } from './recordingFinish.ts';
import { keepWholeFile, playable } from './wholeFile.ts';

/** Sends the whole file at once. `reason`: why what was sent in pieces could not be completed. */
export async function sendWholeFile(finish: RecordingFinish, reason?: unknown): Promise<void> {
  const { take, handle, signal, pieces, commit } = finish;
  if (!finish.kept) {
    await keepWholeFile(finish, await playable(take.copies.fileFromMemory(), signal));
    if (finish.kept!.durable) await discardNativeCopy(take);
  }
  const { recoveryId, size } = finish.kept!;
  signal.throwIfAborted();
  if (!navigator.onLine && (await deferDirectRecordingUploadForNetwork(recoveryId))) return;

  const momentId = handle.momentId();
  await setRecordingUploadRecoveryMoment(recoveryId, momentId, handle.finalized());
  const isForOneUpload = size <= MAX_DIRECT_UPLOAD_BYTES;
  if (reason && (!isForOneUpload || !navigator.onLine)) {
    // So large a file could only go the way that has just failed, and the pieces go on with the network. Its moment is
    // there, and waits for it.
    await endDirectRecordingUpload(recoveryId, reason);
    if (momentId !== undefined) markRecordingSaved(momentId, finish);
    return;
  }
  if (pieces && isForOneUpload) {
    const state = await prepareSegmentedRecordingDirectFallback(pieces.localId, signal, size);
    if (state === 'FINALIZING') {
      await markRecordingUploadRecoveryCloudProcessing(recoveryId);
      return;
    }
    if (state === 'COMPLETED') {
      if (momentId !== undefined) markRecordingSaved(momentId, finish);
      return;
    }
  }
  const savedMomentId = await sendStandbyRecording(recoveryId, signal);
  signal.throwIfAborted();
  if (savedMomentId === undefined) return;
  endLocalCommit(commit);
  await discardNativeCopy(take);
  markRecordingSaved(savedMomentId, finish);
}
