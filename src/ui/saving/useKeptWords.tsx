import { useTranslation } from '#texts/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** `forget` is called once the user has the words, or does not want them. */
export type KeepWords = (words: string, forget?: () => void) => void;

/**
 * Offers words that cannot be saved to whoever typed them, on whichever page that is by then, until the notice is
 * closed. What the user has copied meanwhile stays on the clipboard.
 */
export function useKeptWords(): KeepWords {
  const { t } = useTranslation();
  const showToast = useToast();
  return (words, forget) => {
    if (!words) return;
    const action = { label: t('common.copy'), onClick: () => copyText(words) };
    const told = (
      <>
        {t('ui2.summaryEdit.notSaved')}
        {/* So that they know which, whatever else they have saved since. */}
        <span className="line-clamp-1 text-muted">{words.trim().slice(0, 80)}</span>
      </>
    );
    const notice = showToast(told, 'warning', {
      persistent: true,
      action,
      onClose: forget,
    });
    onSessionReset(notice);
  };
}
