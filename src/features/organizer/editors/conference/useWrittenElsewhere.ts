import { useTranslation } from '#i18n/texts.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { mergeDescriptions } from './mergeDescriptions.ts';

/**
 * Returns a function that replaces the description with a text from AI or from a file. If possible, it keeps what the
 * user has typed in the meantime.
 */
export function useWrittenElsewhere(value: string, onChange: (description: string) => void) {
  const { t } = useTranslation();
  const toast = useToast();
  const latest = useLatest({ value, onChange });

  return (began: string, written: string, message: string): void => {
    const before = latest.current.value;
    const joined = before === began ? written : mergeDescriptions(began, before, written);
    const taken = joined ?? written;
    latest.current.onChange(taken);
    function undo(): void {
      const { value: now, onChange: change } = latest.current;
      change(now === taken ? before : (mergeDescriptions(taken, now, before) ?? before));
    }
    toast(message, 'success', {
      persistent: joined === undefined,
      action: { label: t('common.undo'), onClick: undo },
    });
  };
}
