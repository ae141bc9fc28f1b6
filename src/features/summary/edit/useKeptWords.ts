import { useTranslation } from '#texts/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Puts words that cannot be saved on the clipboard: somebody typed them, and may still want them. A notice tells so on
 * whichever page the user is by then, and gives them again until it is closed.
 */
export function useKeptWords(): (words: string) => void {
  const { t } = useTranslation();
  const showToast = useToast();
  return async (words) => {
    if (!words) return;
    const copy = () => copyText(words);
    const message = await copy().then(
      () => t('ui2.summaryEdit.copied'),
      // Many browsers copy only what the user has just asked for.
      () => t('ui2.summaryEdit.notSaved'),
    );
    const action = { label: t('common.copy'), onClick: copy };
    onSessionReset(showToast(message, 'warning', { persistent: true, action }));
  };
}
