import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { currentActivity } from '../../activity/useMomentActivity.ts';
import { dateAndLength } from '../../display/dateAndLength.ts';

/**
 * Returns the warning to show before moments are deleted. The warning for a single moment contains its date and length,
 * because several moments can have the same title.
 */
export function deletionHint(moments: readonly Moment[]): string {
  const isRecordedElsewhere = moments.some((moment) =>
    ['recordingElsewhere', 'pausedElsewhere'].includes(currentActivity(moment)),
  );
  const [only, other] = moments;
  return [
    only && !other && dateAndLength(only),
    t(isRecordedElsewhere ? 'timeline.deleteRecordedHint' : 'timeline.deleteHint'),
    getLocalRecordingStore()?.deleteUploaded && t('timeline.deleteFolderCopies'),
  ]
    .filter(Boolean)
    .join('\n');
}
