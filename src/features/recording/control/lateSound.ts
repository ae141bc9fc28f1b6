import { abortableDelay } from '#base/abortable.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { running } from '#features/recorder/running.ts';

/**
 * The sound of the device reaches the recording a little late. Takes a step once all that was heard until now is in it,
 * which is at once for a microphone. What is said meanwhile is not recorded.
 */
export function afterLateSound(step: () => Promise<unknown>): Promise<unknown> {
  const { recorder, inputs } = running.capture;
  const lateMs = recorder?.state === 'recording' ? inputs?.behindMs?.() : 0;
  if (!lateMs) return step();
  inputs?.releaseMicrophone?.();
  const isSameRecording = recordingGuard();
  return abortableDelay(lateMs).then(() => (isSameRecording() ? step() : undefined));
}
