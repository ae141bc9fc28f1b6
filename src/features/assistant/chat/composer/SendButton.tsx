import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { onceClicked } from '#ui/base/onceClicked.ts';
import { ArrowUpIcon, SquareIcon } from '#ui/icons/icons.ts';
import { formatShortcut } from '../shortcuts.ts';
import type { Composer } from './useComposer.ts';

/** Sends the message, and stops the answer while one is coming. */
export function SendButton({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  const look = 'rounded-full';
  const stop = t('ui2.threadView.composer.stop');
  // The keys belong to the header of a thread.
  const hint = composer.inThread ? `${stop} (${formatShortcut('Mod+.')})` : stop;
  return composer.busy ? (
    <Button
      size="icon-sm"
      className={look}
      aria-label={t('chat.stopGenerating')}
      tooltip={hint}
      // The second press of a double click was meant for the button that stood here.
      onClick={onceClicked(composer.stop)}
    >
      <SquareIcon size={12} fill="currentColor" />
    </Button>
  ) : (
    <Button
      size="icon-sm"
      // Whoever presses it all the same is told what is missing.
      className={cn(look, composer.lacksWords && 'opacity-45')}
      aria-label={t('common.send')}
      disabled={!composer.canSend}
      onClick={composer.send}
    >
      <ArrowUpIcon size={18} />
    </Button>
  );
}
