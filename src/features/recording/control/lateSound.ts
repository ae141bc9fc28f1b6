import { abortableDelay } from '#base/abortable.ts';
import { running } from '#features/recorder/running.ts';

/**
 * The sound of the device reaches the recording a little late. Takes a step once all that was heard until now is in it,
 * which is at once for a microphone.
 */
export function afterLateSound<Result>(step: () => Promise<Result>): Promise<Result> {
  const { recorder, inputs } = running.capture;
  const lateMs = recorder?.state === 'recording' ? inputs?.behindMs?.() : 0;
  return lateMs ? abortableDelay(lateMs).then(step) : step();
}
