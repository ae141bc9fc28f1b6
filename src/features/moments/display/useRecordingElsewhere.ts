/*
 * Asks the recorder store whether the moment is its own, and has `recordingElsewhere` derive the
 * label from that and the moment store.
 */
import type { TextKey } from '#i18n/keys.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from '../momentStore.ts';
import { recordingElsewhere } from './recordingElsewhere.ts';

/** Returns a label for the recording of the moment elsewhere. See `recordingElsewhere`. */
export function useRecordingElsewhere(moment: Pick<Moment, 'id' | 'status'>): TextKey | undefined {
  // An interrupted recording counts as own too, just like the active one.
  const isOwn = useRecorderStore(({ activeMomentId, interruptedMomentId }) =>
    [activeMomentId, interruptedMomentId].includes(moment.id),
  );
  return useMomentStore((store) => recordingElsewhere(store, moment, isOwn));
}
