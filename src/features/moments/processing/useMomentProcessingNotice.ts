import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { isNoSpeechError, isUnreadableCode } from '#models/moments/noSpeech.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that reports in a toast that a summary is ready, or why there is none. A recording without speech
 * is reported as information, not as an error.
 */
export function useMomentProcessingNotice(): (failure?: unknown, fallback?: string) => void {
  const show = useToast();
  const report = useErrorToast();
  return useCallback(
    (failure, fallback) => {
      if (failure === undefined) show(t('detail.regenerated'), 'success');
      else if (isNoSpeechError(failure)) show(t('momentProcessing.noSpeechTitle'), 'info');
      else if (isUnreadableCode(errorCode(failure)))
        show(t('momentProcessing.unreadableTitle'), 'error');
      else report(failure, { fallback });
    },
    [show, report],
  );
}
