import { isRecordedElsewhere } from '../../display/isRecordedElsewhere.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { useMomentStore } from '../../momentStore.ts';

/**
 * Returns the warning to show before moments are deleted. The text is different if another device is still recording
 * one of them.
 */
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
