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

const lagLimitMs = 1000;

/**
 * Adds a captured frame to live transcription, unless the frame arrives too late. The promise resolves when this device
 * has stored the frame.
 */
export function admitFrame(frame: CapturedFrame): Promise<void> | undefined {
  const { audio } = channel;
  const isEnded = channel.capturePhase === 'closed' || channel.isTerminal;
  if (!audio.isCapturing || isEnded || frame.audio.byteLength === 0) return undefined;
  const { phase, transcribeStatus, isMicrophoneOff } = useRecorderStore.getState();
  // If the user has turned off the microphone, silence is normal.
  const isWatched = frame.startMs === undefined && !isMicrophoneOff;
  if (isWatched && observeCaptureFrame(frame.audio)) {
    reportRealtimeAudio('capture_digital_silence');
    return undefined;
  }
  audio.capturedFrames += 1;
  if (frame.level > 0) audio.audibleFrames += 1;
  // A managed recording stores its frames, and decides itself how much late audio to send.
  if (!channel.managed && frame.lagMs > lagLimitMs) {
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

/** Whether the frame belongs to the recording. Live sound may continue while the recording is interrupted. */
function isInRecording({ audio: { byteLength }, lagMs }: CapturedFrame): boolean {
  const { audio, sampleRate } = channel;
  const frameMs = pcmBytesDurationMs(byteLength, sampleRate);
  const until = performance.now() - lagMs;
  if (currentTake()?.clock.wasSuspendedAt(until - frameMs / 2)) return false;
  if (audio.isStalled && until - frameMs - audio.capturedUntil > placeToleranceMs)
    placeAfterMissedSound();
  audio.isStalled = false;
  audio.capturedUntil = until;
  return true;
}

function startOf({ audio, lagMs }: CapturedFrame): number {
  const startedAt = currentTake()?.clock.startedAt;
  const elapsedMs =
    startedAt === undefined ? channel.counters.capturedAudioMs : performance.now() - startedAt;
  return realtimeRecordingFrameStartMs(elapsedMs, lagMs, audio.byteLength, channel.sampleRate);
}
