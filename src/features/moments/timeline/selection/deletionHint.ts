import { isRecordedElsewhere } from '../../display/isRecordedElsewhere.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { useMomentStore } from '../../momentStore.ts';

/** What goes with moments that are deleted. Whoever deletes what another device still records is told so. */
export function deletionHint(momentIds: readonly number[]): string {
  const store = useMomentStore.getState();
  const { activeMomentId, interruptedMomentId } = useRecorderStore.getState();
  const isRecorded = store.moments.some(
    (moment) =>
      momentIds.includes(moment.id) &&
      isRecordedElsewhere(store, moment, {
        isOwn: [activeMomentId, interruptedMomentId].includes(moment.id),
      }),
  );
  return t(isRecorded ? 'timeline.deleteRecordedHint' : 'timeline.deleteHint');
}
