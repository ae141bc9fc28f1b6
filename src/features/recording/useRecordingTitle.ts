import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { TextKey } from '#i18n/keys.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { Phase } from '#features/recorder/state.ts';

const activities: Partial<Record<Phase, TextKey>> = {
  recording: 'record.dockRecording',
  paused: 'record.titlePaused',
};

/** Shows whoever looks at another tab that the recording runs, or has paused. */
export function useRecordingTitle(): void {
  const { t } = useTranslation();
  const key = useRecorderStore(({ phase }) => activities[phase]);
  const activity = key ? t(key) : '';
  useEffect(() => {
    usePageNameStore.setState({ activity });
    return () => usePageNameStore.setState({ activity: '' });
  }, [activity]);
}
