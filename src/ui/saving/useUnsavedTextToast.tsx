import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
import { useBriefFlag } from '#ui/toast/useBriefFlag.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { otherPlace, storeDraft } from './storedDraft.ts';

/**
 * Offers an unsaved text to the user. `deleteDraft` is called when the user discards the text. Without `deleteDraft`, the
 * text is also stored on this device.
 */
export type KeepWords = (words: string, deleteDraft?: () => void) => void;

interface OfferedWordsProps {
  text: TextKey;
  words: string;
  onDiscard?: () => void;
}

function OfferedWords({ text, words, onDiscard }: OfferedWordsProps) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(1600);
  return (
    <>
      {t(text)}
      <span className="line-clamp-3 wrap-anywhere whitespace-pre-line text-muted">{words}</span>
      <span className="mt-1.5 flex flex-wrap gap-2 pointer-coarse:gap-6">
        <Button
          size="sm"
          variant="secondary"
          onClick={() => copyText(words).then(showCopied, () => {})}
        >
          <CopyIcon size={14} />
          {t(copied ? 'common.copied' : 'common.copy')}
        </Button>
        {onDiscard && (
          <Button size="sm" variant="ghost" onClick={onDiscard}>
            {t('common.discard')}
          </Button>
        )}
      </span>
    </>
  );
}

/**
 * Returns a function that offers an unsaved text in a toast. The toast stays when the user goes to another page, and
 * comes back at each visit until the user discards the text.
 */
export function useUnsavedTextToast(): KeepWords {
  const showToast = useToast();
  return (words, deleteDraft) => {
    if (!words) return;
    const remove = deleteDraft ?? storeDraft(words, otherPlace).remove;
    function discard(): void {
      remove();
      close();
    }
    const notice = (
      <OfferedWords text="ui2.summaryEdit.notSaved" words={words} onDiscard={discard} />
    );
    const close = showToast(notice, 'warning', { persistent: true });
    onSessionReset(close);
  };
}

/** Returns a function that shows a text by another user that the next save will replace. */
export function useReplacedTextsToast(): (words: string) => void {
  const showToast = useToast();
  return (words) => {
    const notice = <OfferedWords text="common.changedElsewhere" words={words} />;
    onSessionReset(showToast(notice, 'warning', { persistent: true, urgent: true }));
  };
}
