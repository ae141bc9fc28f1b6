import { abortableDelay } from '#base/abortable.ts';
import { stillWantedMs } from '#base/isStillWanted.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { hasReaders } from '../start/isPrivate.ts';
import { runningTake } from '../take/take.ts';
import type { RecordingOffer } from './useRecordingOffer.ts';

/**
 * Waits until the recording of this page has been paused for so long that its user may have forgotten who reads along.
 * Returns the recording, or undefined if nobody else can read it.
 */
export async function findLongPause(signal: AbortSignal): Promise<RecordingOffer | undefined> {
  const { identity, startedAt, control, request } = runningTake() ?? {};
  if (!identity || !startedAt || !control?.pausedAt || request?.ownerId === undefined)
    return undefined;
  const { pausedAt: leftAt } = control;
  await abortableDelay(stillWantedMs('goOn', leftAt), signal);
  const { activeMomentId } = useRecorderStore.getState();
  if (!(await hasReaders(request.ownerId, identity.idempotencyKey, activeMomentId)))
    return undefined;
  const { title } = identity;
  return { title, startedAt: startedAt.getTime(), leftAt, paused: true, isPrivate: false };
}
