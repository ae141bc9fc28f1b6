import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowUpIcon, SquareIcon } from '#ui/icons/icons.ts';
import { formatShortcut } from '../shortcuts.ts';
import type { Composer } from './useComposer.ts';

/** Sends the message, and stops the answer while one is coming. */
export function SendButton({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  const look = 'rounded-full aria-disabled:opacity-45';
  const stop = t('ui2.threadView.composer.stop');
  // The keys belong to the header of a thread.
  const hint = composer.inThread ? `${stop} (${formatShortcut('Mod+.')})` : stop;
  return composer.busy ? (
    <Button
      size="icon-sm"
      className={look}
      aria-label={t('chat.stopGenerating')}
      tooltip={hint}
      onClick={composer.stop}
    >
      <SquareIcon size={12} fill="currentColor" />
    </Button>
  ) : (
    <Button
      size="icon-sm"
      className={look}
      aria-label={t('common.send')}
      tooltip={composer.lacksWords ? t('chat.contentRequired') : undefined}
      disabled={!composer.canSend}
      aria-disabled={composer.lacksWords || undefined}
      onClick={composer.send}
    >
      <ArrowUpIcon size={18} />
    </Button>
  );
}
