import { running } from '#features/recorder/running.ts';
import { pushWaveformLevel } from '#features/recorder/audio/waveform.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { channel, nextAudioSequence } from '../channel/channel.ts';
import { observeCaptureFrame } from '../managed/iosAudioSession.ts';
import type { CapturedFrame } from './capturePath.ts';
import { countDroppedFrames } from './droppedFrames.ts';
import { enqueueRealtimeFrame } from './enqueue.ts';
import { realtimeRecordingFrameStartMs } from './pcm.ts';
import { reportRealtimeAudio } from './report.ts';
import { pauseForStorageFailure } from './storageFailure.ts';

const lagLimit = 1000;

/** Counts a captured frame in, unless it comes too late for live transcription. Settles when the frame is safe. */
export function admitFrame(frame: CapturedFrame): Promise<void> | undefined {
  const { audio } = channel;
  const isEnded = channel.capturePhase === 'closed' || channel.isTerminal;
  if (!audio.isCapturing || isEnded || frame.audio.byteLength === 0) return undefined;
  if (frame.startMs === undefined && observeCaptureFrame(frame.audio)) {
    reportRealtimeAudio('capture_digital_silence');
    return undefined;
  }
  audio.capturedFrames += 1;
  if (frame.level > 0) audio.audibleFrames += 1;
  if (isStaleCaptureFrame(frame.lagMs)) {
    countDroppedFrames(1);
    reportRealtimeAudio('capture_frame_stale', { delivery_lag_ms: Math.round(frame.lagMs) });
    return undefined;
  }
  audio.capturedAt = Date.now();
  const { paused, transcribeStatus } = useRecorderStore.getState();
  if (!paused && transcribeStatus !== 'degraded') pushWaveformLevel(frame.level);
  return enqueueRealtimeFrame({
    sequence: nextAudioSequence(),
    audio: frame.audio,
    recordingStartMs: frame.startMs ?? startOf(frame),
  });
}

/** A recording whose audio the service must have whole takes every frame, however late. */
function isStaleCaptureFrame(lagMs: number): boolean {
  const { continuity } = channel;
  if (lagMs <= lagLimit) return false;
  if (!continuity) return true;
  if (!continuity.liveOnly || channel.capturePhase !== 'capturing') return false;
  try {
    if (!continuity.incomplete) continuity.markAudioIncomplete();
    continuity.liveEdgeRequired = true;
  } catch (failure) {
    pauseForStorageFailure(failure);
  }
  return true;
}

function startOf({ audio, lagMs }: CapturedFrame): number {
  const { startedAtHighRes } = running.clock;
  const elapsedMs =
    startedAtHighRes === undefined
      ? channel.counters.capturedAudioMs
      : performance.now() - startedAtHighRes;
  return realtimeRecordingFrameStartMs(elapsedMs, lagMs, audio.byteLength, channel.sampleRate);
}
