import { isStillWanted } from '#base/isStillWanted.ts';
import {
  followTranscription,
  managedRecording,
  storeLiveSound,
} from '#features/realtime/transcription.ts';
import {
  placeAfterEarlierSound,
  recordedEarlierMs,
} from '#features/realtime/session/recordedPosition.ts';
import { rememberCaptureIntent } from '#features/realtime/channel/captureIntent.ts';
import { startRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { saveConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { pauseRecording } from '../control/pause.ts';
import { saveWhenStopped } from '../control/stop.ts';
import { watchAudience } from '../control/watchAudience.ts';
import type { PreparedTake } from '../take/take.ts';
import { noteRecorded } from '#features/continuity/noteRecorded.ts';

/** The next page goes on counting from here. */
function tellNextPage({ clock }: PreparedTake): void {
  const managed = managedRecording();
  try {
    if (managed) noteRecorded(managed, clock.offsetMs + clock.elapsedSeconds * 1000);
  } catch {
    // The device is full, or another page has the recording.
  }
}

/** Keeps what the recorder writes, second by second. */
function keepEachSecond(take: PreparedTake): void {
  const { encoder, copies, clock } = take;
  clock.onLeftOut = (ms) => copies.leaveOut(ms);
  encoder.ondataavailable = ({ data }) => {
    // Whoever opens a laptop so much later may have left the meeting.
    const isOld = take.phase === 'recording' && !isStillWanted('goOn', clock.lastHeardAt);
    clock.hear(data.size);
    copies.add(data);
    tellNextPage(take);
    // What waits to be stored goes along: each write by itself wakes the whole browser.
    storeLiveSound();
    if (isOld) pauseRecording('sleep');
  };
}

export interface CaptureBeginning {
  /** It goes on from what an earlier page has recorded. */
  isContinued: boolean;
  isTranscribed: boolean;
}

/** The earlier recording goes on: what kept it from that is forgotten. */
function noteContinued(): void {
  rememberCaptureIntent();
  try {
    managedRecording()?.note({ resumeFailures: 0 });
  } catch {
    // A full device does not end a recording that has begun.
  }
}

/** From here on every sound counts. */
export function startCapture(
  take: PreparedTake,
  { isContinued, isTranscribed }: CaptureBeginning,
): void {
  keepEachSecond(take);
  saveWhenStopped(take);
  const { encoder, copies, clock, sound } = take;
  const { ownerId, conferenceTarget } = take.request;
  const recordedMs = isContinued ? recordedEarlierMs() : 0;
  clock.start(recordedMs);
  const countsAlone = placeAfterEarlierSound(recordedMs);
  startRealtimeCapture();
  copies.start(countsAlone ? recordedMs : undefined);
  encoder.start(copies.sliceMs);
  if (isContinued) noteContinued();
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
  watchAudience(take).catch(() => {});
}
