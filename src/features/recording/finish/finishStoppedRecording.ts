import { beginRealtimeFinish } from '#features/realtime/session/beginFinish.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { activateRecordingUploadRecoveries } from '#features/upload/recovery/unsentRecordings.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#i18n/texts.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorderState/localCommits.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { followedBy } from '#features/recorderState/conference/attachMoment.ts';
import { forgetTake } from '#features/recorderState/currentTake.ts';
import { resetKeepAliveAfterNativeRecorder } from '../lifecycle/shellKeepAlive.ts';
import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import { showFinishError, showSound } from '#features/recorderState/changes.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import { type PreparedTake, runningTake } from '../take/take.ts';
import { saveOnDesktop } from './saveOnDesktop.ts';
import { type RecordingFinish, watchSavedMoment, markRecordingSaved } from './recordingFinish.ts';
import { saveByUpload } from './saveByUpload.ts';

const finishes = new Set<RecordingFinish>();

const tellSaving = () => writeRecorder({ saving: finishes.size > 0 });

/** Runs the finish of a recording. The recorder is saving until it, and the live session, have ended. */
async function trackRecordingFinish(
  finish: RecordingFinish,
  save: () => Promise<void>,
): Promise<void> {
  const { handle } = finish;
  const momentId = handle.momentId();
  if (momentId !== undefined) void watchSavedMoment(momentId, handle.transcriptPreview());
  finishes.add(finish);
  tellSaving();
  await Promise.allSettled([save(), handle.wait()]);
  if (finishes.delete(finish)) tellSaving();
}

/** Nothing was heard this time. What earlier pages have recorded is there all the same. */
async function endWithoutSound(finish: RecordingFinish, isOnPhone: boolean): Promise<void> {
  const { take, handle, commit } = finish;
  take.copies.discard();
  endLocalCommit(commit);
  const earlierId = take.clock.offsetMs > 0 ? handle.momentId() : undefined;
  // What a phone cannot hand over now, it still has at the next visit.
  if (isOnPhone) showFinishError(t('errors.saveRecordingFailed'));
  else if (earlierId === undefined) showFinishError(t('errors.noAudioCaptured'));
  else
    await trackRecordingFinish(finish, async () => {
      markRecordingSaved(earlierId, finish);
      showSound({ momentId: earlierId });
    });
}

/** The user is gone: nothing more of theirs is sent. */
export function abortFinishes(): void {
  for (const { handle, take } of finishes) {
    take.leave();
    handle.destroy();
  }
  finishes.clear();
  tellSaving();
}

/** Turns what was recorded into a saved moment. As soon as the live session has let go, the next recording may begin. */
export async function finishStoppedRecording(take: PreparedTake): Promise<void> {
  const { encoder, copies, clock, signal, request } = take;
  const commit = beginLocalCommit();
  const durationSec = clock.elapsedSeconds;
  const pieces = copies.stop();
  pieces?.sealPrimary().catch(reportUnexpectedError);

  try {
    await take.control.stopDrain;
  } catch (failure) {
    if (runningTake() === take) {
      markAudioIncomplete();
      showFinishError(recorderErrorMessage(failure));
    }
  }
  if (signal.aborted) {
    return preserveRecording(take, durationSec).finally(() => endLocalCommit(commit));
  }

  // The next recording may begin, and be heard, before this one has its moment.
  const audience = followedBy(request.conferenceTarget);
  const handle = beginRealtimeFinish({
    audience,
    onEnded() {
      // What earlier pages have kept of the recording may be needed no longer.
      if (!signal.aborted) void activateRecordingUploadRecoveries(request.ownerId!);
    },
  });
  take.release();
  forgetTake(take);
  take.enter('saving');
  const isOnPhone = encoder instanceof NativeMediaRecorder;
  if (isOnPhone) resetKeepAliveAfterNativeRecorder();
  const finish: RecordingFinish = { take, handle, signal, durationSec, commit, audience, pieces };
  if (copies.capturedBytes === 0) await endWithoutSound(finish, isOnPhone);
  else
    await trackRecordingFinish(finish, async () => {
      await copies.leaveBrokenFile();
      await (copies.desktopId ? saveOnDesktop : saveByUpload)(finish);
    });
  take.enter('ended');
}
