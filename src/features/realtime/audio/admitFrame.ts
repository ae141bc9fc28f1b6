import { currentTake } from '#features/recorderState/currentTake.ts';
import { pushWaveformLevel } from '#features/recorderState/changes.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { channel, nextAudioSequence } from '../channel/channel.ts';
import { observeCaptureFrame } from '#features/recorderState/phoneAudioSession.ts';
import type { CapturedFrame } from './capturePath.ts';
import { countDroppedFrames } from './droppedFrames.ts';
import { enqueueRealtimeFrame } from './enqueue.ts';
import { pcmBytesDurationMs, realtimeRecordingFrameStartMs } from '#features/continuity/pcm.ts';
import { reportRealtimeAudio } from './report.ts';
import { placeAfterMissedSound, placeToleranceMs } from '../session/recordedPosition.ts';

const lagLimit = 1000;

/** Counts a captured frame in, unless it comes too late for live transcription. Settles when the frame is safe. */
export function admitFrame(frame: CapturedFrame): Promise<void> | undefined {
  const { audio } = channel;
  const isEnded = channel.capturePhase === 'closed' || channel.isTerminal;
  if (!audio.isCapturing || isEnded || frame.audio.byteLength === 0) return undefined;
  const { phase, transcribeStatus, isMicrophoneOff } = useRecorderStore.getState();
  // A microphone that its user has turned off is not lost.
  const isWatched = frame.startMs === undefined && !isMicrophoneOff;
  if (isWatched && observeCaptureFrame(frame.audio)) {
    reportRealtimeAudio('capture_digital_silence');
    return undefined;
  }
  audio.capturedFrames += 1;
  if (frame.level > 0) audio.audibleFrames += 1;
  // A managed recording has its frames stored, and settles itself how much is caught up on.
  if (!channel.managed && frame.lagMs > lagLimit) {
    countDroppedFrames(1);
    reportRealtimeAudio('capture_frame_stale', { delivery_lag_ms: Math.round(frame.lagMs) });
    return undefined;
  }
  audio.capturedAt = Date.now();
  if (frame.startMs === undefined && !isInRecording(frame)) return undefined;
  if (phase !== 'paused' && transcribeStatus !== 'degraded') pushWaveformLevel(frame.level);
  return enqueueRealtimeFrame({
    sequence: nextAudioSequence(),
    audio: frame.audio,
    recordingStartMs: frame.startMs ?? startOf(frame),
  });
}

/** Live sound and the recording come from the same stream, but either may stand still without the other. */
function isInRecording({ audio: { byteLength }, lagMs }: CapturedFrame): boolean {
  const { audio, sampleRate } = channel;
  const frameMs = pcmBytesDurationMs(byteLength, sampleRate);
  const until = performance.now() - lagMs;
  if (currentTake()?.clock.wasSuspendedAt(until - frameMs / 2)) return false;
  if (audio.isStalled && until - frameMs - audio.heardUntil > placeToleranceMs)
    placeAfterMissedSound();
  audio.isStalled = false;
  audio.heardUntil = until;
  return true;
}

function startOf({ audio, lagMs }: CapturedFrame): number {
  const startedAt = currentTake()?.clock.startedAt;
  const elapsedMs =
    startedAt === undefined ? channel.counters.capturedAudioMs : performance.now() - startedAt;
  return realtimeRecordingFrameStartMs(elapsedMs, lagMs, audio.byteLength, channel.sampleRate);
}
