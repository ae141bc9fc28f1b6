import { useEffect, useState } from 'react';
import { showDesktopTranscriptWindow } from '#hosts/desktop/showTranscriptWindow.ts';
import { getTranscriptWindowAdapter } from '#hosts/desktop/transcriptWindow.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that opens the transcript in a window of its own. Undefined if that window is already open, or
 * can't exist in this application.
 */
export function useFloatingTranscript(): (() => Promise<void>) | undefined {
  const { t } = useTranslation();
  const toast = useToast();
  const [visible, setVisible] = useState(false);
  const transcriptWindow = getTranscriptWindowAdapter();

  useEffect(() => {
    if (!transcriptWindow) return undefined;
    // Ignore the response if a newer change has been reported before it.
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
