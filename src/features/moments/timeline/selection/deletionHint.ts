import { dateAndLength } from '../../display/dateAndLength.ts';
import { recordingElsewhere } from '../../display/recordingElsewhere.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from '../../momentStore.ts';

/**
 * Returns the warning to show before moments are deleted. The warning for a single moment contains its date and length,
 * because several moments can have the same title.
 */
export function deletionHint(moments: readonly Moment[]): string {
  const store = useMomentStore.getState();
  const { activeMomentId, interruptedMomentId } = useRecorderStore.getState();
  const isRecorded = moments.some((moment) =>
    recordingElsewhere(store, moment, [activeMomentId, interruptedMomentId].includes(moment.id)),
  );
  const [only, other] = moments;
  return [
    only && !other && dateAndLength(only),
    t(isRecorded ? 'timeline.deleteRecordedHint' : 'timeline.deleteHint'),
    getLocalRecordingStore()?.deleteUploaded && t('timeline.deleteFolderCopies'),
  ]
    .filter(Boolean)
    .join('\n');
}
