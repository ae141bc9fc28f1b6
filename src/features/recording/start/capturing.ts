import { startRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { connectRealtime } from '#features/realtime/channel/connect.ts';
import { watchRealtimeConnectivity } from '#features/realtime/channel/connectivity.ts';
import { startRealtimeHealthMonitor } from '#features/realtime/channel/healthMonitor.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { saveConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { rememberCaptureIntent } from '../control/captureIntent.ts';
import { pauseClock, startClock, tickClock } from '#features/recorder/clock.ts';
import { running } from '#features/recorder/running.ts';
import { showRecording } from '#features/recorder/changes.ts';
import type { LocalCopies } from '../take/localCopies.ts';
import type { PreparedTake } from '../take/take.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';

/** How much of a recording exists already, in milliseconds: the longest that this device or the service knows of. */
function recordedMediaEndMs(
  recording?: Pick<ManagedRecordingContinuity, 'cursor' | 'segment' | 'snapshot'>,
): number {
  if (!recording) return 0;
  const { cursor, segment, snapshot } = recording;
  const ends = [
    cursor.mediaEndMs,
    segment.mediaStartMs,
    snapshot?.captureBoundary?.mediaEndMs,
    snapshot?.watermarks?.durableAudio?.mediaEndMs,
    snapshot?.watermarks?.confirmedAudio?.mediaEndMs,
  ];
  return Math.max(...ends.map((end = 0n) => Number(end)));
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
    channel.continuity?.clearResumeConnectionFailures();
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
  const { continuity } = channel;
  const { inputs } = running.capture;
  running.capture.recorder = recorder;
  running.capture.segmented = copies.segmented;
  running.desktop.recordingId = copies.desktopId;

  startClock(isContinued ? recordedMediaEndMs(continuity) : 0);
  if (!awaitsUser) startRealtimeCapture();
  void copies.segmented?.start({ paused: awaitsUser });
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
  const pauseReason = continuity?.snapshot?.pauseReason ?? UNSPECIFIED;
  showRecording(inputs?.microphone, awaitsUser ? pauseReason : undefined);
  take.stages.enter('recording');
  tickClock();
  if (!isTranscribed) return;
  startRealtimeHealthMonitor();
  watchRealtimeConnectivity();
  if (!continuity) void connectRealtime();
}
