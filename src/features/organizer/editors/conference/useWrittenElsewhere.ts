import { useTranslation } from '#i18n/texts.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that replaces the description with a text from AI or from a file, and offers to undo this. `began`
 * is the description when the user asked for the text.
 */
export function useWrittenElsewhere(value: string, onChange: (description: string) => void) {
  const { t } = useTranslation();
  const toast = useToast();
  const latest = useLatest({ value, onChange });

  return (began: string, written: string, message: string): void => {
    const before = latest.current.value;
    latest.current.onChange(written);
    toast(message, 'success', {
      // If the user has typed in the meantime, they must have time to notice that these words are gone.
      persistent: before !== began,
      action: { label: t('common.undo'), onClick: () => latest.current.onChange(before) },
    });
  };
}
