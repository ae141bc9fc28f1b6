import { abortableDelay } from '#base/abortable.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { running } from '#features/recorder/running.ts';

/**
 * Sound reaches the recording a little late, and that of the device later than that of the microphone. Takes a step once
 * all that was heard until now is in it.
 */
export function afterLateSound(step: () => Promise<unknown>): Promise<unknown> {
  const { recorder, inputs } = running.capture;
  const { mixingMs = 0 } = inputs ?? {};
  const behindMs = inputs?.behindMs?.() ?? 0;
  if (recorder?.state !== 'recording' || mixingMs + behindMs === 0) return step();
  // The page may be gone before the step.
  recorder.requestData?.();
  const isSameRecording = recordingGuard();
  const hearRest = async () => {
    await abortableDelay(mixingMs);
    if (behindMs === 0 || !isSameRecording()) return;
    inputs?.releaseMicrophone?.();
    await abortableDelay(behindMs);
  };
  return hearRest().then(() => (isSameRecording() ? step() : undefined));
}

/**
 * Its user has gone, and nobody else may wait for the recording or let go of its inputs: takes the last step once all
 * that was said until now is in it, and closes them.
 */
export function afterLastSound(step: () => void): void {
  const { recorder, inputs } = running.capture;
  if (recorder?.state !== 'recording' || !inputs?.mixingMs) return step();
  Object.assign(running.capture, { inputs: undefined, stream: undefined });
  setTimeout(() => {
    step();
    inputs.cleanup();
  }, inputs.mixingMs);
}
