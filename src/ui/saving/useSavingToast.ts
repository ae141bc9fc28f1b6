import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Most saves are faster. A toast for them would only flash. */
const toastDelayMs = 1000;

/** Returns a function that shows a toast during a slow save. */
export function useSavingToast(): (saving: Promise<unknown>) => void {
  const show = useToast();
  return useCallback(
    (saving) => {
      let dismiss = () => {};
      const timer = setTimeout(() => {
        dismiss = show(t('ui2.summaryEdit.saving'), 'loading');
      }, toastDelayMs);
      const end = () => {
        clearTimeout(timer);
        dismiss();
      };
      saving.then(end, end);
    },
    [show],
  );
}
