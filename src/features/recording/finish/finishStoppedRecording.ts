import { beginRealtimeFinish } from '#features/realtime/session/beginFinish.ts';
import { activateRecordingUploadRecoveries } from '#features/upload/recording/recoveries.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#texts/texts.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorder/localCommits.ts';
import { recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { running } from '#features/recorder/running.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { resetKeepAliveAfterNativeRecorder } from '../lifecycle/keepAlive.ts';
import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import { showFinishError, showSaving, showStopped } from '#features/recorder/changes.ts';
import type { LocalCopies } from '../take/localCopies.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import { releaseCapture } from '../take/releaseCapture.ts';
import type { PreparedTake } from '../take/take.ts';
import { saveOnDesktop } from './desktopRoad.ts';
import { type RecordingFinish, followMoment } from './recordingFinish.ts';
import { saveByUpload } from './uploadRoads.ts';
import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';

interface ActiveFinish {
  handle: RealtimeFinishHandle;
  controller: AbortController;
}

const finishes = new Set<ActiveFinish>();

const tellSaving = () => showSaving(finishes.size > 0);

/** Runs the finish of a recording. The recorder is saving until it, and the live session, have ended. */
async function trackRecordingFinish(
  handle: RealtimeFinishHandle,
  controller: AbortController,
  finish: () => Promise<void>,
): Promise<void> {
  const momentId = handle.momentId();
  if (momentId !== undefined) void followMoment(momentId, handle.transcriptPreview());
  const own = { handle, controller };
  finishes.add(own);
  tellSaving();
  await Promise.allSettled([finish(), handle.wait()]);
  if (finishes.delete(own)) tellSaving();
}

/** The user is gone: nothing more of theirs is sent. */
export function abortFinishes(): void {
  for (const { handle, controller } of finishes) {
    controller.abort();
    handle.destroy();
  }
  finishes.clear();
  tellSaving();
}

/** Turns what was recorded into a saved moment. As soon as the live session has let go, the next recording may begin. */
export async function finishStoppedRecording(
  take: PreparedTake,
  copies: LocalCopies,
): Promise<void> {
  const { recorder, controller, conferenceTarget, ownerId } = take;
  const { signal } = controller;
  const commit = beginLocalCommit();
  const durationSec = running.clock.elapsedSeconds;
  const segmented = copies.segmented?.stop();
  segmented?.sealPrimary().catch(reportUnexpectedError);

  try {
    await running.control.stopDrain;
  } catch (failure) {
    if (running.capture.recorder === recorder) {
      markAudioIncomplete();
      showFinishError(recorderErrorMessage(failure));
    }
  }
  if (signal.aborted) {
    return preserveRecording(take, copies, durationSec).finally(() => endLocalCommit(commit));
  }

  const handle = beginRealtimeFinish({
    conferenceTarget,
    onEnded() {
      // What earlier pages have kept of the recording may be needed no longer.
      if (!signal.aborted) void activateRecordingUploadRecoveries(ownerId!);
    },
  });
  releaseCapture();
  Object.assign(running.capture, { recorder: undefined, segmented: undefined });
  if (running.start.controller === controller) running.start.controller = undefined;
  showStopped();
  const isOnPhone = recorder instanceof NativeMediaRecorder;
  if (isOnPhone) resetKeepAliveAfterNativeRecorder();
  if (copies.capturedBytes === 0) {
    // What a phone cannot hand over now, it still has at the next visit.
    showFinishError(t(isOnPhone ? 'errors.saveRecordingFailed' : 'errors.noAudioCaptured'));
    copies.discard();
    return endLocalCommit(commit);
  }

  const finish: RecordingFinish = {
    take,
    copies,
    handle,
    signal,
    durationSec,
    commit,
    segmented,
  };
  const save = copies.desktopId ? saveOnDesktop : saveByUpload;
  await trackRecordingFinish(handle, controller, () => save(finish));
}
