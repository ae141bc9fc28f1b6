import { createAudioContext } from '#features/microphone/audio/context.ts';
import { startAnalyserLevelMeter } from '#features/microphone/audio/levelMeter.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { pushWaveformLevel } from './changes.ts';
import { useRecorderStore } from './recorderStore.ts';
import type { RecorderState } from './state.ts';

/** Whether a separate level meter is needed. Live transcription measures the levels of its frames itself. */
const needsMeter = ({ phase, transcribeStatus }: RecorderState): boolean =>
  phase === 'recording' && transcribeStatus === 'degraded';

/** Keeps the level meter moving while a recording continues without live transcription. */
export function watchFallbackLevels(
  stream: MediaStream,
  signal: AbortSignal,
  nativeRecorder?: NativeRecorderCapture,
): void {
  let stop: (() => void) | undefined;
  const showLevel = (level: number) => {
    if (needsMeter(useRecorderStore.getState())) pushWaveformLevel(level);
  };
  const updateMeter = () => {
    const isNeeded = !signal.aborted && needsMeter(useRecorderStore.getState());
    if (isNeeded === (stop !== undefined)) return;
    stop?.();
    stop = undefined;
    if (!isNeeded) return;
    stop = nativeRecorder ? tapFrames(nativeRecorder, showLevel) : measure(stream, showLevel);
  };
  const unsubscribe = useRecorderStore.subscribe(updateMeter);
  signal.addEventListener(
    'abort',
    () => {
      unsubscribe();
      updateMeter();
    },
    { once: true },
  );
  updateMeter();
}

/** Reads the levels that the phone's own recorder sends with each frame. Returns a function that stops this. */
function tapFrames(recorder: NativeRecorderCapture, onLevel: (level: number) => void): () => void {
  const { onFrame } = recorder;
  const tap: NativeRecorderCapture['onFrame'] = (frame) => {
    onLevel(frame.level);
    return onFrame?.(frame);
  };
  recorder.onFrame = tap;
  return () => {
    if (recorder.onFrame === tap) recorder.onFrame = onFrame;
  };
}

function measure(stream: MediaStream, onLevel: (level: number) => void): () => void {
  const context = stream.getAudioTracks().length > 0 ? createAudioContext() : undefined;
  return context ? startAnalyserLevelMeter(context, stream, onLevel) : () => {};
}
