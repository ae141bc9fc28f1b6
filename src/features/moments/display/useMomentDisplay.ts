import { isCapturing } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from '../momentStore.ts';
import { timelineStatus } from '../timeline/row/timelineStatus.ts';
import { markdownPreviewText } from './markdownPreviewText.ts';
import { momentPreviewText } from './momentPreviewText.ts';

/** Returns the status and the preview that a list shows for a moment. */
export function useMomentDisplay(moment: Moment) {
  useTranslation();
  const status = useMomentStore(({ summaryJobs }) => timelineStatus(moment, summaryJobs));
  const live = useRecorderStore(
    (recorder) =>
      moment.type === 'conversation' &&
      recorder.activeMomentId === moment.id &&
      isCapturing(recorder),
  );
  return {
    status,
    live,
    /** A getter, because long lists don't show the preview and needn't compute it. */
    get preview() {
      return markdownPreviewText(momentPreviewText(moment));
    },
  };
}
