import { useTranslation } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns functions that copy or save something and report the result to the user. `refusal` is the message for a
 * failure.
 */
export function useCopyAndSave() {
  const { t } = useTranslation();
  const toast = useToast();
  const report = useErrorToast();

  async function save(work: () => Promise<void>, refusal: string): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (failure) {
      report(failure, { message: refusal });
      return false;
    }
  }
  return {
    save,
    async copy(work: () => Promise<void>, refusal: string): Promise<void> {
      if (await save(work, refusal)) toast(t('common.copied'), 'success');
    },
  };
}
