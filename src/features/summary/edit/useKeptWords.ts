import { useTranslation } from '#texts/texts.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Puts words that cannot be saved on the clipboard: somebody typed them, and may still want them. */
export function useKeptWords(): (words: string) => void {
  const { t } = useTranslation();
  const showToast = useToast();
  return (words) => {
    if (!words) return;
    copyText(words).then(
      () => showToast(t('ui2.summaryEdit.copied'), 'info'),
      () => showToast(t('common.copyFailed'), 'error'),
    );
  };
}
