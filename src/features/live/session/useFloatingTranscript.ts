import { useEffect, useState } from 'react';
import { showDesktopTranscriptWindow } from '#hosts/desktop/showTranscriptWindow.ts';
import { getTranscriptWindowAdapter } from '#hosts/desktop/transcriptWindow.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Opens the transcript in a window of its own. Nothing while one is open, and where there are none. */
export function useFloatingTranscript(): (() => Promise<void>) | undefined {
  const { t } = useTranslation();
  const toast = useToast();
  const [visible, setVisible] = useState(false);
  const transcriptWindow = getTranscriptWindowAdapter();

  useEffect(() => {
    if (!transcriptWindow) return undefined;
    // A change that is reported meanwhile is newer than the answer.
    let isAnswerWanted = true;
    const stop = transcriptWindow.onVisibilityChange((shown) => {
      isAnswerWanted = false;
      setVisible(shown);
    });
    transcriptWindow.getVisible().then(
      (shown) => isAnswerWanted && setVisible(shown),
      () => {},
    );
    return () => {
      isAnswerWanted = false;
      stop();
    };
  }, [transcriptWindow]);

  if (!transcriptWindow || visible) return undefined;
  return async () => {
    if (!(await showDesktopTranscriptWindow())) toast(t('record.floatingWindowFailed'), 'error');
  };
}
