import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { beginRealtimeFinish } from '#features/realtime/session/beginFinish.ts';
import { showFinishError, showSound } from '#features/recorderState/changes.ts';
import { forgetTake } from '#features/recorderState/currentTake.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorderState/localCommits.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { activateRecordingUploadRecoveries } from '#features/upload/recovery/unsentRecordings.ts';
import { t } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { resetKeepAliveAfterNativeRecorder } from '../lifecycle/shellKeepAlive.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import { type PreparedTake, runningTake } from '../take/take.ts';
import { type RecordingFinish, watchSavedMoment, markRecordingSaved } from './recordingFinish.ts';
import { saveByUpload } from './saveByUpload.ts';
import { saveOnDesktop } from './saveOnDesktop.ts';

const finishes = new Set<RecordingFinish>();

const showSaving = () => writeRecorder({ saving: finishes.size > 0 });

/** Saves a recording. The recorder counts as saving until this work and the live transcription session have ended. */
async function trackRecordingFinish(
  finish: RecordingFinish,
  save: () => Promise<void>,
): Promise<void> {
  const { transcription } = finish;
  const momentId = transcription.momentId();
  if (momentId !== undefined) void watchSavedMoment(momentId, transcription.transcriptPreview());
  finishes.add(finish);
  showSaving();
  await Promise.allSettled([save(), transcription.wait()]);
  if (finishes.delete(finish)) showSaving();
}

/**
 * Ends a recording in which this page has captured no sound. If earlier pages have recorded some, the recording still
 * counts as saved.
 */
async function endWithoutSound(finish: RecordingFinish): Promise<void> {
  const { take, transcription, commit } = finish;
  take.copies.discard();
  endLocalCommit(commit);
  const earlierId = take.clock.offsetMs > 0 ? transcription.momentId() : undefined;
  // The phone could not hand over its file now, but keeps it until the next visit.
  if (take.encoder instanceof NativeMediaRecorder) showFinishError(t('errors.saveRecordingFailed'));
  else if (earlierId === undefined) showFinishError(t('errors.noAudioCaptured'));
  else
    await trackRecordingFinish(finish, async () => {
      markRecordingSaved(earlierId, finish);
      showSound({ momentId: earlierId });
    });
}

/** Stops saving all recordings, because the user has signed out and nothing more may be sent for them. */
export function abortFinishes(): void {
  for (const { transcription, take } of finishes) {
    take.cancelAfterSignOut();
    transcription.destroy();
  }
  finishes.clear();
  showSaving();
}

/** Waits until the last live sound has been sent or stored. */
async function untilLiveSoundEnds(take: PreparedTake): Promise<void> {
  try {
    await take.control.stopDrain;
  } catch (failure) {
    if (runningTake() !== take) return;
    markAudioIncomplete();
    showFinishError(recorderErrorMessage(failure));
  }
}

/** Closes the inputs of a stopped recording, so that the next one may begin. */
function freeRecorder(take: PreparedTake): void {
  take.closeInputs();
  forgetTake(take);
  take.enter('saving');
  if (take.encoder instanceof NativeMediaRecorder) resetKeepAliveAfterNativeRecorder();
}

async function saveSound(finish: RecordingFinish): Promise<void> {
  const { copies } = finish.take;
  await copies.leaveBrokenFile();
  const { folderFile } = copies;
  await (folderFile ? saveOnDesktop(finish, folderFile) : saveByUpload(finish));
}

/** Saves a stopped recording as a moment. The next recording may begin as soon as live transcription has ended. */
export async function finishStoppedRecording(take: PreparedTake): Promise<void> {
  const { copies, clock, signal, request } = take;
  const commit = beginLocalCommit();
  const durationSec = clock.elapsedSeconds;
  const pieces = copies.pieces?.stop();
  pieces?.sealPrimary().catch(reportUnexpectedError);

  await untilLiveSoundEnds(take);
  if (signal.aborted)
    return preserveRecording(take, durationSec).finally(() => endLocalCommit(commit));

  const transcription = beginRealtimeFinish({
    conferenceTarget: request.conferenceTarget,
    onEnded() {
      // Copies that earlier pages have kept may no longer be needed, so check them again.
      if (!signal.aborted) void activateRecordingUploadRecoveries(request.ownerId!);
    },
  });
  freeRecorder(take);
  const finish = { take, transcription, signal, durationSec, commit, pieces };
  if (copies.capturedBytes === 0) await endWithoutSound(finish);
  else await trackRecordingFinish(finish, () => saveSound(finish));
  take.enter('ended');
}
