/*
 * Counts a moment as own if the recorder store has it as active or interrupted, then lets
 * `isRecordedElsewhere` decide from the moment store.
 */
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from '../momentStore.ts';
import { isRecordedElsewhere } from './isRecordedElsewhere.ts';

/** Whether another window or device is recording the moment. */
export function useRecordedElsewhere(
  moment: Pick<Moment, 'id' | 'status'>,
  isColleagues = false,
): boolean {
  // Selecting the boolean, not the ids, limits rerenders to changes of the answer.
  const isOwn = useRecorderStore(({ activeMomentId, interruptedMomentId }) =>
    [activeMomentId, interruptedMomentId].includes(moment.id),
  );
  return useMomentStore((store) => isRecordedElsewhere(store, moment, { isOwn, isColleagues }));
}
