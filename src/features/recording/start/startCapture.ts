import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import {
  followTranscription,
  managedRecording,
  placeAfterEarlierSound,
  recordedEarlierMs,
  rememberCaptureIntent,
  startRealtimeCapture,
  storeLiveSound,
} from '#features/realtime/transcription.ts';
import { saveConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { pauseRecording } from '../control/pause.ts';
import { saveWhenStopped } from '../control/stop.ts';
import { watchAudience } from '../control/watchAudience.ts';
import type { PreparedTake } from '../take/take.ts';
import { noteRecorded } from '#features/continuity/noteRecorded.ts';

/** The next page goes on counting from here. */
function tellNextPage({ clock }: PreparedTake): void {
  const continuity = managedRecording();
  try {
    if (continuity) noteRecorded(continuity, clock.offsetMs + clock.elapsedSeconds * 1000);
  } catch {
    // The device is full, or another page has the recording.
  }
}

/** In milliseconds. Whoever opens a laptop so much later may have left the meeting, and is asked. */
const longSleepMs = 10 * 60_000;
/** In milliseconds. Meanwhile somebody else may be heard. */
const answerPatience = 3000;

/** On the clock of the service, in milliseconds. */
const serviceTime = (): number => managedRecording()?.heartbeat.heardAt ?? 0;

/**
 * Somebody may only have set the clock of the device, which that of the service tells: `before` is when it was asked
 * before. Without an answer the device was asleep.
 */
async function pauseAfterSleep(take: PreparedTake, before: number): Promise<void> {
  // A network that has just come back may hang.
  await withSoftTimeout(Promise.resolve(managedRecording()?.heartbeat.beat()), answerPatience);
  const passed = serviceTime() - before;
  const wasAwake = passed > 0 && passed < longSleepMs;
  if (!wasAwake && take.isRunning) pauseRecording('sleep');
}

/** Keeps what the recorder writes, second by second. */
function keepEachSecond(take: PreparedTake): void {
  const { recorder, copies, clock } = take;
  clock.onLeftOut = (ms) => copies.leaveOut(ms);
  let heardAt = 0;
  recorder.ondataavailable = ({ data }) => {
    const hasSlept = clock.unheardMs > longSleepMs;
    clock.hear(data.size);
    copies.add(data);
    tellNextPage(take);
    // What waits to be stored goes along: each write by itself wakes the whole browser.
    storeLiveSound();
    // A device that wakes may have told the service already.
    if (hasSlept) void pauseAfterSleep(take, heardAt);
    heardAt = serviceTime();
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
  const { recorder, copies, clock, sound } = take;
  const { ownerId, conferenceTarget } = take.request;
  const recordedMs = isContinued ? recordedEarlierMs() : 0;
  clock.start(recordedMs);
  const countsAlone = placeAfterEarlierSound(recordedMs);
  startRealtimeCapture();
  copies.start(countsAlone ? recordedMs : undefined);
  recorder.start(copies.sliceMs);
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
