import {
  followTranscription,
  managedRecording,
  placeAfterEarlierSound,
  recordedEarlierMs,
  rememberCaptureIntent,
  startRealtimeCapture,
  storeLiveSound,
} from '#features/realtime/transcription.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { saveConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { afterLastSound } from '../control/lateSound.ts';
import { pauseClock, startClock, tickClock } from '#features/recorder/clock.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPhase } from '#features/recorder/changes.ts';
import type { LocalCopies } from '../take/localCopies.ts';
import type { PreparedTake } from '../take/take.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { t } from '#texts/texts.ts';
import { finishStoppedRecording } from '../finish/finishStoppedRecording.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { preserveRecording } from '../take/preserveRecording.ts';

/** The recorder gave up by itself: what it has is saved, and lacks the rest. */
function endBrokenRecording({ recorder, source }: PreparedTake, copies: LocalCopies, event: Event) {
  const { recording, stopRecording } = useRecorderStore.getState();
  if (running.capture.recorder !== recorder || !recording) return;
  reportClientErrorThrottled('recording-encoder', 'unexpected_stop', {
    event: event.type,
    error_name: (event as ErrorEvent).error?.name,
    mime: recorder.mimeType,
    source,
    captured_bytes: copies.capturedBytes,
    mix_sample_rate: running.capture.inputs?.sampleRate,
    ...visibilityDiagnostics(),
  });
  stopRecording('broken');
  showError(t('errors.recordingInterrupted'));
}

/** The next page goes on counting from here. */
function noteRecorded(): void {
  const { offsetMs, elapsedSeconds } = running.clock;
  try {
    managedRecording()?.noteRecorded(offsetMs + elapsedSeconds * 1000);
  } catch {
    // The device is full, or another page has the recording.
  }
}

/** Follows what the recorder writes, from its first second until it has stopped. */
export function followRecorder(take: PreparedTake, copies: LocalCopies): void {
  const { recorder } = take;
  /** Set once the user is gone: then the recording is kept for them, and not saved. */
  let keepForOwner: (() => void) | undefined;

  const stopForRecovery = (): Promise<void> =>
    new Promise((resolve) => {
      const durationSec = Math.max(1, running.clock.elapsedSeconds);
      keepForOwner = () => resolve(preserveRecording(take, copies, durationSec));
      copies.segmented?.stopForRecovery();
      afterLastSound(() => {
        // One that was stopped a moment ago still hands over its last second, and then ends.
        if (recorder.state !== 'inactive') recorder.stop();
      });
    });

  async function end(): Promise<void> {
    await copies.finishShellFile();
    if (running.capture.stopForRecovery === stopForRecovery)
      running.capture.stopForRecovery = undefined;
    if (keepForOwner) keepForOwner();
    else await finishStoppedRecording(take, copies);
  }

  recorder.ondataavailable = ({ data }) => {
    copies.add(data);
    noteRecorded();
    // What waits to be stored goes along: each write by itself wakes the whole browser.
    storeLiveSound();
  };
  recorder.onerror = (event) => endBrokenRecording(take, copies, event);
  recorder.onstop = () => {
    endBrokenRecording(take, copies, new Event('stop'));
    void end();
  };
  running.capture.stopForRecovery = stopForRecovery;
}

const sliceMs = 1000;

export interface CaptureBeginning {
  /** It goes on from what an earlier page has recorded. */
  isContinued: boolean;
  /** The user has to say that it goes on. */
  awaitsUser: boolean;
  isTranscribed: boolean;
}

/** The earlier recording goes on: what kept it from that is forgotten. */
function noteContinued(): void {
  rememberCaptureIntent();
  try {
    managedRecording()?.clearResumeConnectionFailures();
  } catch {
    // A full device does not end a recording that has begun.
  }
}

/** From here on every sound counts. */
export function beginCapture(
  take: PreparedTake,
  copies: LocalCopies,
  { isContinued, awaitsUser, isTranscribed }: CaptureBeginning,
): void {
  const { recorder, ownerId, conferenceTarget } = take;
  const { inputs } = running.capture;
  running.capture.recorder = recorder;
  running.capture.segmented = copies.segmented;
  running.desktop.recordingId = copies.desktopId;

  const recordedMs = isContinued ? recordedEarlierMs() : 0;
  startClock(recordedMs);
  const countsAlone = placeAfterEarlierSound(recordedMs);
  if (!awaitsUser) startRealtimeCapture();
  void copies.segmented?.start({
    paused: awaitsUser,
    recordedMs: countsAlone ? recordedMs : undefined,
  });
  recorder.start(copies.arePiecemeal ? sliceMs : undefined);
  if (awaitsUser) {
    recorder.pause();
    copies.segmented?.pause();
    inputs?.pauseMicrophone();
    pauseClock();
  }
  if (isContinued) noteContinued();
  if (ownerId !== undefined && conferenceTarget)
    saveConferenceRecordingPointer(ownerId, conferenceTarget);

  const { UNSPECIFIED } = RecordingPauseReason;
  showPhase(awaitsUser ? 'paused' : 'recording', {
    pauseReason: awaitsUser
      ? (managedRecording()?.snapshot?.pauseReason ?? UNSPECIFIED)
      : undefined,
    microphone: inputs?.microphone,
    minimized: false,
  });
  take.stages.enter('recording');
  tickClock();
  if (isTranscribed) followTranscription();
}
