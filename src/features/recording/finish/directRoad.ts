import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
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
import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import { isIOSNativeAudioMime } from '#features/recorder/recordingFile.ts';
import { keepCopyOf, markRecordingSaved, type RecordingFinish } from './recordingFinish.ts';

/** Every device plays AAC; what the browser has recorded in another format is converted, unless that fails. */
async function playable(file: File, signal: AbortSignal): Promise<File> {
  if (isIOSNativeAudioMime(file.type)) return file;
  try {
    return await convertToMp3File(file, file.name, signal);
  } catch {
    return file;
  }
}

/** Sends the whole file at once. `reason`: why what was sent in pieces could not be completed. */
export async function sendWholeFile(finish: RecordingFinish, reason?: unknown): Promise<void> {
  const { take, handle, signal, pieces, commit } = finish;
  if (!finish.copy) {
    await keepCopyOf(finish, await playable(take.copies.fileFromMemory(), signal));
    if (finish.copy!.durable) await discardNativeCopy(take);
  }
  const { recoveryId, size } = finish.copy!;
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
