/*
 * Holds the state of one voice recording for a React component, from opening the microphone to the
 * finished sample. Starting opens a capture, which then reports the volume of each block; these
 * reports update the duration and the level meter, count loud blocks and end the recording at the
 * maximum duration. Stopping turns the capture into a sample, or into an error if too few blocks
 * were loud. A ref marks the running attempt, so that callbacks and repeated clicks see its
 * current value without waiting for a render.
 */
import { useRef, useState } from 'react';
import { AudioContextStartError } from '#features/microphone/audio/context.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';
import { microphoneErrorMessage } from '#features/microphone/errorMessage.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import type { VoiceprintRecorderProgress } from '../recorderProgress.ts';
import { captureVoiceprintPcm, type VoiceprintCapture } from './captureVoiceprintPcm.ts';
import type { VoiceprintPcmSample } from './pcm.ts';
import { addLevel, fewestLoudBlocks, isLoud, longestSample } from './sampleRules.ts';

export interface SampleRecording {
  phase: VoiceprintRecorderProgress['phase'];
  /** Set while the microphone is being opened. */
  starting: boolean;
  seconds: number;
  /** Values from 0 to 1, newest last. */
  levels: readonly number[];
  microphone?: MicrophoneDevice;
  /** Set if the microphone was lost. No more sound is recorded. */
  interrupted: boolean;
  /** The recorded sample, once the recording has ended. */
  sample?: VoiceprintPcmSample;
  error?: string;
}

const idleRecording: SampleRecording = {
  phase: 'idle',
  starting: false,
  seconds: 0,
  levels: [],
  interrupted: false,
};

interface Running {
  /** Undefined while the microphone is being opened. */
  capture?: VoiceprintCapture;
  loudBlocks: number;
}

/** Returns the error text, or undefined if the user has cancelled the start. */
function startFailure(failure: unknown): string | undefined {
  if (isGivenUp(failure)) return undefined;
  if (failure instanceof AudioContextStartError) return t('voiceprintReview.captureFailed');
  return microphoneErrorMessage(failure) ?? errorMessage(failure);
}

/** Records voice samples, one at a time. */
export function useSampleRecording() {
  const [recording, setRecording] = useState(idleRecording);
  const lifeSignal = useUnmountSignal();
  const running = useRef<Running>(undefined);
  const change = (step: Partial<SampleRecording>) =>
    setRecording((before) => ({ ...before, ...step }));

  async function start(): Promise<void> {
    const signal = lifeSignal();
    // An attempt that is still opening the microphone counts as running, so a second click does
    // nothing.
    if (running.current || signal.aborted) return;
    const mine: Running = { loudBlocks: 0 };
    running.current = mine;
    setRecording({ ...idleRecording, starting: true });
    try {
      const capture = await captureVoiceprintPcm(handleBlock, {
        signal,
        onInterrupted: handleInterruption,
      });
      // The component may have unmounted while the microphone was being opened. Without this, the
      // microphone would stay on.
      if (signal.aborted) return capture.cancel();
      mine.capture = capture;
      signal.addEventListener('abort', () => running.current?.capture?.cancel(), { once: true });
      setRecording({ ...idleRecording, phase: 'recording', microphone: capture.microphone });
    } catch (failure) {
      if (signal.aborted) return;
      // Allows another attempt after the failure.
      running.current = undefined;
      setRecording({ ...idleRecording, error: startFailure(failure) });
    }
  }

  function handleBlock(rms: number): void {
    const { current } = running;
    if (!current) return;
    if (isLoud(rms)) current.loudBlocks += 1;
    // Blocks that arrive before `capture` is set count as 0 seconds. The cap makes the comparison
    // below exact: 30.05 seconds becomes 30.
    const seconds = Math.min(longestSample, current.capture?.durationSeconds ?? 0);
    setRecording((before) => ({ ...before, seconds, levels: addLevel(before.levels, rms) }));
    if (seconds === longestSample) stop();
  }

  // The phase and the running capture stay as they are, so the user can still stop and keep the
  // sound recorded so far.
  const handleInterruption = () =>
    change({ interrupted: true, levels: [], error: t('microphone.interrupted') });

  function stop(): void {
    const { current } = running;
    if (!current?.capture) return;
    // Cleared first, so that a late block or a second call finds nothing to stop.
    running.current = undefined;
    const sample = current.capture.stop();
    if (current.loudBlocks >= fewestLoudBlocks) {
      setRecording({ ...idleRecording, phase: 'recorded', sample });
      return;
    }
    // An empty sample means that no sound arrived at all; otherwise there was sound, but fewer
    // than three loud blocks.
    const error = t(
      sample.pcm.length > 0 ? 'settings.vpNoSound' : 'voiceprintReview.captureFailed',
    );
    setRecording({ ...idleRecording, error });
  }

  return { ...recording, start, stop, redo: () => setRecording(idleRecording) };
}
