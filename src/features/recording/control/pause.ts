import { isStillWanted } from '#base/isStillWanted.ts';
import { hasEnded } from '#features/continuity/managedRecording.ts';
import { PersonalRecordingContinuityError } from '#features/continuity/opening/failures.ts';
import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { goOnWithoutTranscription } from '#features/realtime/channel/transcriptionLoss.ts';
import {
  managedRecording,
  resumeRealtimeCapture,
  retryRealtimeTranscription,
} from '#features/realtime/transcription.ts';
import { showError } from '#features/recorderState/changes.ts';
import type { RecorderPauseReason } from '#features/recorderState/pauseReasons.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { type Opening, runningTake, type Take } from '../take/take.ts';
import { endRecording } from './stop.ts';
import { controlErrorMessage } from './controlMessages.ts';
import {
  hasPausedAgain,
  isStillPaused,
  soundStored,
  tellInTime,
  tellService,
} from './tellService.ts';

/** Stops taking sound in. What was heard before the pause still reaches the file and the transcript. */
function pauseCapture(take: Take): void {
  const { encoder, copies, sound } = take;
  take.control.captureFlush = take.afterLateSound(() => {
    const flush = finishRealtimeCapture();
    if (encoder?.state === 'recording') {
      encoder.pause();
      // A pause may last until the page is gone.
      encoder.requestData?.();
    }
    copies?.pause(flush);
    sound?.inputs.pauseMicrophone();
    return flush;
  });
}

/** Pauses the recording: here at once, and at the service as soon as that has all the audio before. */
export function pauseRecording(reason?: RecorderPauseReason): void {
  const take = runningTake();
  const managed = managedRecording();
  const canGoOn = managed || take?.sound?.inputs.resumeMicrophone;
  if (!take?.isRunning || !canGoOn) return;
  const isHeard = take.phase === 'recording';
  // Whoever has just wanted to go on is not heard yet, and must not be.
  if (!isHeard && !take.control.opening) return;

  take.control.opening = undefined;
  take.enter('paused', { pauseReason: reason, resuming: false, error: undefined });
  if (isHeard) {
    take.clock.pause();
    try {
      pauseCapture(take);
    } catch (failure) {
      showError(recorderErrorMessage(failure));
      if (!managed) interruptRecording();
    }
  }
  tellService(take, 'paused');
}

const { UNSPECIFIED } = RecordingPauseReason;

/** Something that it needs is gone. A recording that the service manages pauses, and can go on later; another one ends. */
export function interruptRecording(reason: RecorderPauseReason = UNSPECIFIED): void {
  const take = runningTake();
  if (managedRecording()) pauseRecording(reason);
  else if (take?.isRunning) endRecording(take);
}

/** A recording of the device alone has nothing to go on with before its sound is shared again. */
async function hasSystemAudio({ request }: Take): Promise<boolean> {
  const { restoreSystemAudio } = useRecorderStore.getState();
  if (!restoreSystemAudio || request.source !== 'system') return true;
  await restoreSystemAudio();
  return useRecorderStore.getState().restoreSystemAudio === undefined;
}

function mayResume({ phase, sound, control }: Take): boolean {
  const canGoOn = sound && (managedRecording() || sound.inputs.resumeMicrophone);
  return phase === 'paused' && !control.opening && Boolean(canGoOn);
}

/** Takes sound in again. */
function goOn(take: Take, microphone?: MicrophoneDevice): void {
  const { encoder, copies, clock } = take;
  if (encoder?.state === 'paused') encoder.resume();
  clock.resume();
  resumeRealtimeCapture();
  copies?.resume();
  take.control.opening = undefined;
  const shown = { pauseReason: undefined, microphone, error: undefined };
  take.enter('recording', { pausing: false, resuming: false, ...shown });
}

/** It could not go on, or nobody wants that any more: what was opened for it is closed. */
function stayPaused(take: Take, opening: Opening, failure: unknown): void {
  const { sound, control } = take;
  sound?.inputs.pauseMicrophone();
  sound?.phone?.pause().catch(() => {});
  // Whoever has paused it since has told the service.
  if (control.opening !== opening) return;
  control.opening = undefined;
  if (!isStillPaused(take, managedRecording())) return;
  writeRecorder({ resuming: false });
  tellService(take, 'paused');
  if (!isAbortError(failure)) showError(controlErrorMessage(failure));
}

async function open(take: Take, opening: Opening): Promise<void> {
  const managed = managedRecording();
  const assertWanted = () => {
    const isWanted = take.control.opening === opening && isStillPaused(take, managed);
    if (!isWanted || !isStillWanted('goOn', opening.since))
      throw new DOMException('Nobody wants the recording to go on', 'AbortError');
    if (managed?.signal.aborted) throw new PersonalRecordingContinuityError('owned_elsewhere');
    if (hasEnded(managed?.snapshot))
      throw new PersonalRecordingContinuityError('recording_finished');
  };
  try {
    assertWanted();
    await soundStored(take);
    assertWanted();
    if (managed) await tellInTime(take, managed);
    assertWanted();
    if (managed?.kept.captureIntent) await goOnWithoutTranscription();
    assertWanted();
    const { resumeMicrophone } = take.sound!.inputs;
    const microphone = resumeMicrophone
      ? await resumeMicrophone()
      : useRecorderStore.getState().microphone;
    assertWanted();
    goOn(take, microphone);
  } catch (failure) {
    return stayPaused(take, opening, failure);
  }
  if (!managed || managed.kept.captureIntent) return;
  // The service has heard nobody while the microphone opened, and may have paused for that.
  if (hasPausedAgain(managed)) await goOnWithoutTranscription();
  // Or it has answered only by now.
  retryRealtimeTranscription();
}

/**
 * Goes on with a paused recording, as soon as the service is ready for more. One that does not answer in time hears of it
 * later: whoever goes on is recorded.
 */
export async function resumeRecording(): Promise<void> {
  const take = runningTake();
  if (!take || !(await hasSystemAudio(take)) || !mayResume(take)) return;
  const { control } = take;
  const opening = { since: Date.now() };
  control.opening = opening;
  showError();
  writeRecorder({ resuming: true });
  // One that a pause has ended may still have to close the microphone.
  await control.openings.inTurn(() => open(take, opening));
}
