/*
 * Reduces the recorder state to one text key, translates it, and keeps the result in the page name
 * store until the component unmounts.
 */
import { useEffect } from 'react';
import { isPaused, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { soundStatus } from '#features/recorderState/recordingStatus.ts';
import { useTranslation } from '#i18n/texts.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';

/** Shows in the title of the browser tab whether a recording is running, is paused or lacks sound. */
export function useRecordingTitle(): void {
  const { t } = useTranslation();
  // Pause is checked before sound, so a paused recording shows no sound warning. The selector
  // returns only a key, so other changes of the recorder cause no new render here.
  const key = useRecorderStore((recorder) => {
    if (!isRecording(recorder)) return undefined;
    if (isPaused(recorder)) return 'record.titlePaused';
    const { tone, shortKey } = soundStatus(recorder);
    return tone === 'warning' ? shortKey : 'record.dockRecording';
  });
  const activity = key ? t(key) : '';
  useEffect(() => {
    usePageNameStore.setState({ activity });
    return () => usePageNameStore.setState({ activity: '' });
  }, [activity]);
}
