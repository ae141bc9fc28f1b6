import { pcmBytesDurationMs, realtimeRecordingFrameStartMs } from '#features/continuity/pcm.ts';
import { pushWaveformLevel } from '#features/recorderState/changes.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { observeCaptureFrame } from '#features/recorderState/phoneAudioSession.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { channel, isSendingSound, nextAudioSequence } from '../channel/channel.ts';
import { placeAfterMissedSound, placeToleranceMs } from '../session/recordedPosition.ts';
import type { CapturedFrame } from './capturePath.ts';
import { countDroppedFrames } from './droppedFrames.ts';
import { enqueueRealtimeFrame } from './enqueue.ts';
import { reportRealtimeAudio } from './report.ts';

const lagLimitMs = 1000;

/**
 * Adds a captured frame to live transcription, unless the frame arrives too late. The promise resolves when this device
 * has stored the frame.
 */
export function admitFrame(frame: CapturedFrame): Promise<void> | undefined {
  const { audio } = channel;
  if (!audio.isCapturing || !isSendingSound() || frame.audio.byteLength === 0) return undefined;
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
  // The phone's own recorder delivers only sound of the recording, with its position.
  if (frame.startMs === undefined) {
    if (isFromInterruption(frame)) return undefined;
    skipGapBefore(frame);
  }
  if (phase !== 'paused' && transcribeStatus !== 'degraded') pushWaveformLevel(frame.level);
  return enqueueRealtimeFrame({
    sequence: nextAudioSequence(),
    audio: frame.audio,
    recordingStartMs: frame.startMs ?? startOf(frame),
  });
}

const durationOf = ({ audio }: CapturedFrame): number =>
  pcmBytesDurationMs(audio.byteLength, channel.sampleRate);

/** Whether the frame was captured while the recording was interrupted. Live sound may continue during that time. */
function isFromInterruption(frame: CapturedFrame): boolean {
  const middle = performance.now() - frame.lagMs - durationOf(frame) / 2;
  return currentTake()?.clock.wasSuspendedAt(middle) ?? false;
}

/** Moves the position of the live sound if no sound came in before this frame for some time. */
function skipGapBefore(frame: CapturedFrame): void {
  const { audio } = channel;
  const endedAt = performance.now() - frame.lagMs;
  const gapMs = endedAt - durationOf(frame) - audio.capturedUntil;
  if (audio.isStalled && gapMs > placeToleranceMs) placeAfterMissedSound();
  audio.isStalled = false;
  audio.capturedUntil = endedAt;
}

function startOf({ audio, lagMs }: CapturedFrame): number {
  const startedAt = currentTake()?.clock.startedAt;
  const elapsedMs =
    startedAt === undefined ? channel.counters.capturedAudioMs : performance.now() - startedAt;
  return realtimeRecordingFrameStartMs(elapsedMs, lagMs, audio.byteLength, channel.sampleRate);
}
