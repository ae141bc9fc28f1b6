import {
  followTranscription,
  managedRecording,
  placeAfterEarlierSound,
  recordedEarlierMs,
  rememberCaptureIntent,
  startRealtimeCapture,
  storeLiveSound,
} from '#features/realtime/transcription.ts';
import { showError } from '#features/recorder/changes.ts';
import { saveConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#texts/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { finishStoppedRecording } from '../finish/finishStoppedRecording.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import type { PreparedTake } from '../take/take.ts';

/** The recorder gave up by itself: what it has is saved, and lacks the rest. */
function endBrokenRecording(take: PreparedTake, event: Event): void {
  if (!take.isRunning) return;
  reportClientErrorThrottled('recording-encoder', 'unexpected_stop', {
    event: event.type,
    error_name: (event as ErrorEvent).error?.name,
    mime: take.recorder.mimeType,
    source: take.request.source,
    captured_bytes: take.copies.capturedBytes,
    mix_sample_rate: take.sound?.inputs.sampleRate,
    ...visibilityDiagnostics(),
  });
  useRecorderStore.getState().stopRecording('broken');
  showError(t('errors.recordingInterrupted'));
}

/** The next page goes on counting from here. */
function noteRecorded({ clock }: PreparedTake): void {
  try {
    managedRecording()?.noteRecorded(clock.offsetMs + clock.elapsedSeconds * 1000);
  } catch {
    // The device is full, or another page has the recording.
  }
}

/** Follows what the recorder writes, from its first second until it has stopped. */
export function followRecorder(take: PreparedTake): void {
  const { recorder, copies, clock } = take;
  /** Set once the user is gone: then the recording is kept for them, and not saved. */
  let keep: (() => void) | undefined;

  take.keepForOwner = () =>
    new Promise((resolve) => {
      const durationSec = Math.max(1, clock.elapsedSeconds);
      keep = () => resolve(preserveRecording(take, durationSec));
      copies.pieces?.stopForRecovery();
      take.afterLastSound(() => {
        // One that was stopped a moment ago still hands over its last second, and then ends.
        if (recorder.state !== 'inactive') recorder.stop();
      });
    });

  async function end(): Promise<void> {
    await copies.finishShellFile();
    take.keepForOwner = undefined;
    if (keep) keep();
    else await finishStoppedRecording(take);
  }

  recorder.ondataavailable = ({ data }) => {
    copies.leaveOut(clock.hear(data.size));
    copies.add(data);
    noteRecorded(take);
    // What waits to be stored goes along: each write by itself wakes the whole browser.
    storeLiveSound();
  };
  recorder.onerror = (event) => endBrokenRecording(take, event);
  recorder.onstop = () => {
    endBrokenRecording(take, new Event('stop'));
    void end();
  };
}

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
  { isContinued, awaitsUser, isTranscribed }: CaptureBeginning,
): void {
  const { recorder, copies, clock, sound } = take;
  const { ownerId, conferenceTarget } = take.request;
  const recordedMs = isContinued ? recordedEarlierMs() : 0;
  clock.start(recordedMs);
  const countsAlone = placeAfterEarlierSound(recordedMs);
  if (!awaitsUser) startRealtimeCapture();
  copies.start({ paused: awaitsUser, recordedMs: countsAlone ? recordedMs : undefined });
  recorder.start(copies.sliceMs);
  if (awaitsUser) {
    recorder.pause();
    copies.pause();
    sound?.inputs.pauseMicrophone();
    clock.pause();
  }
  if (isContinued) noteContinued();
  if (ownerId !== undefined && conferenceTarget)
    saveConferenceRecordingPointer(ownerId, conferenceTarget);

  const { UNSPECIFIED } = RecordingPauseReason;
  take.enter(awaitsUser ? 'paused' : 'recording', {
    pauseReason: awaitsUser
      ? (managedRecording()?.snapshot?.pauseReason ?? UNSPECIFIED)
      : undefined,
    microphone: sound?.inputs.microphone,
    resumeStage: undefined,
    minimized: false,
  });
  take.stages.enter('recording');
  if (isTranscribed) followTranscription();
}
