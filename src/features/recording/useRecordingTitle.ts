import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { hearingStatus } from '#features/recorder/recordingStatus.ts';
import { isPaused, isRecording } from '#features/recorder/phase.ts';

/** Shows whoever looks at another tab that the recording runs, or has paused, or lacks something. */
export function useRecordingTitle(): void {
  const { t } = useTranslation();
  const key = useRecorderStore((recorder) =>
    isPaused(recorder) ? 'record.titlePaused' : hearingStatus(recorder).shortKey,
  );
  const isUnderWay = useRecorderStore(isRecording);
  const activity = isUnderWay ? t(key) : '';
  useEffect(() => {
    usePageNameStore.setState({ activity });
    return () => usePageNameStore.setState({ activity: '' });
  }, [activity]);
}
