import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
import { type ToastOptions, useToast } from '#ui/toast/useToast.ts';

/** `forget` is called once the user has the words, or does not want them. */
export type KeepWords = (words: string, forget?: () => void) => void;

/** Shows words in a notice that stays until it is closed. What the user has copied meanwhile stays on the clipboard. */
function useWordsNotice() {
  const { t } = useTranslation();
  const showToast = useToast();
  return (text: TextKey, words: string, options?: ToastOptions): void => {
    const icon = <CopyIcon size={16} />;
    const action = { label: t('common.copy'), icon, onClick: () => copyText(words) };
    const message = (
      <>
        {t(text)}
        <span className="line-clamp-3 wrap-anywhere whitespace-pre-line text-muted">{words}</span>
      </>
    );
    onSessionReset(showToast(message, 'warning', { persistent: true, action, ...options }));
  };
}

/** Offers words that cannot be saved to whoever typed them, on whichever page that is by then. */
export function useUnsavedTextToast(): KeepWords {
  const show = useWordsNotice();
  return (words, forget) => {
    if (words) show('ui2.summaryEdit.notSaved', words, { onClose: forget });
  };
}

/** Shows what others have written where the user is about to save: the next save takes its place. */
export function useOthersWords(): (words: string) => void {
  const show = useWordsNotice();
  return (words) => show('common.changedElsewhere', words, { urgent: true });
}
