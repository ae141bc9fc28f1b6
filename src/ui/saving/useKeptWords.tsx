import { useTranslation } from '#texts/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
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
    const icon = <CopyIcon size={16} />;
    const action = { label: t('common.copy'), icon, onClick: () => copyText(words) };
    const message = (
      <>
        {t('ui2.summaryEdit.notSaved')}
        <span className="line-clamp-1 text-muted">{words}</span>
      </>
    );
    const notice = showToast(message, 'warning', {
      persistent: true,
      action,
      onClose: forget,
    });
    onSessionReset(notice);
  };
}
