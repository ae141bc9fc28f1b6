import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
import { useBriefFlag } from '#ui/toast/useBriefFlag.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { storedDraft } from './storedDraft.ts';

/** `forget` is called once the user does not want the words any more. Without it, they are kept here until then. */
export type KeepWords = (words: string, forget?: () => void) => void;

function keepOnDevice(words: string): () => void {
  const kept = storedDraft({ kind: 'offered' });
  kept.note(() => words);
  kept.keepNow();
  return kept.remove;
}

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

/** Offers words that cannot be saved to whoever typed them, on whichever page that is by then, and on each visit until they are discarded. */
export function useUnsavedTextToast(): KeepWords {
  const showToast = useToast();
  return (words, forget) => {
    if (!words) return;
    const remove = forget ?? keepOnDevice(words);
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

/** Shows what others have written where the user is about to save: the next save takes its place. */
export function useOthersWords(): (words: string) => void {
  const showToast = useToast();
  return (words) => {
    const notice = <OfferedWords text="common.changedElsewhere" words={words} />;
    onSessionReset(showToast(notice, 'warning', { persistent: true, urgent: true }));
  };
}
