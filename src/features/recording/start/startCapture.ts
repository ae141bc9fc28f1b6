import { startRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import {
  forgetCaptureIntent,
  rememberCaptureIntent,
} from '#features/realtime/channel/captureIntent.ts';
import { goOnWithoutTranscription } from '#features/realtime/channel/transcriptionLoss.ts';
import {
  placeAfterEarlierSound,
  recordedEarlierMs,
} from '#features/realtime/session/recordedPosition.ts';
import {
  catchUpWithRecording,
  followTranscription,
  goOnBeforeService,
  isTranscriptionGivenUp,
} from '#features/realtime/transcription.ts';
import { saveConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { CaptureReport } from '../control/captureReport.ts';
import { saveWhenStopped } from '../control/stop.ts';
import { stopAfterBroadcast } from '../control/stopAfterBroadcast.ts';
import type { PreparedTake } from '../take/take.ts';
import { keepSound } from './keepSound.ts';

export interface CaptureBeginning {
  /** Whether this page continues a recording that an earlier page has begun. */
  isContinued: boolean;
  isTranscribed: boolean;
  /** Set if the service doesn't accept live audio yet. The promise resolves when it does. */
  serviceReady?: Promise<void>;
}

/** Clears the notes about the earlier interruption, because the recording continues. */
function noteContinued({ managed }: PreparedTake): void {
  forgetCaptureIntent();
  try {
    managed?.keepIfChanged({ resumeFailures: 0 });
  } catch {
    // A full disk must not end a recording that has begun.
  }
}

/** Transcribes a recording that has begun before the service was ready. The upload supplies the words before that. */
async function transcribeOnceReady(take: PreparedTake, serviceReady: Promise<void>): Promise<void> {
  rememberCaptureIntent('active');
  goOnBeforeService();
  try {
    await serviceReady;
  } catch {
    if (take.isRunning && !isTranscriptionGivenUp()) await goOnWithoutTranscription();
    return;
  }
  if (!take.isRunning) return;
  placeAfterEarlierSound(take.mediaEndMs());
  // After a pause by the user, `CaptureReport` resumes the recording at the service.
  if (take.phase === 'paused') return;
  noteContinued(take);
  catchUpWithRecording();
}

/** Starts the encoder, the clock and the copies. All sound from here on is recorded. */
export function startCapture(
  take: PreparedTake,
  { isContinued, isTranscribed, serviceReady }: CaptureBeginning,
): void {
  keepSound(take);
  saveWhenStopped(take);
  const { encoder, copies, clock, sound, managed } = take;
  if (managed) take.report = new CaptureReport(take, managed);
  const { ownerId, conferenceTarget } = take.request;
  const recordedMs = isContinued ? recordedEarlierMs() : 0;
  clock.start(recordedMs);
  // Before the service is ready, `transcribeOnceReady` does this later.
  const isPlacedAfter = !serviceReady && placeAfterEarlierSound(recordedMs);
  // The copy counts its time from the live audio, unless the live audio lacks some of the earlier sound.
  const isLiveAudioShorter = serviceReady !== undefined || isPlacedAfter;
  if (!serviceReady) startRealtimeCapture();
  void copies.pieces?.start(isLiveAudioShorter ? recordedMs : undefined);
  encoder.start(copies.sliceMs);
  if (serviceReady) void transcribeOnceReady(take, serviceReady);
  else if (isContinued) noteContinued(take);
  if (ownerId !== undefined && conferenceTarget)
    saveConferenceRecordingPointer(ownerId, conferenceTarget);

  take.enter('recording', {
    pauseReason: undefined,
    microphone: sound?.inputs.microphone,
    resumeStage: undefined,
    minimized: false,
  });
  take.stages.enter('recording');
  if (isTranscribed) followTranscription();
  stopAfterBroadcast(take).catch(() => {});
}
