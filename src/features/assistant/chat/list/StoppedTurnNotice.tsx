import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';

/** Offers to go on with an answer that the user has stopped. */
export function StoppedTurnNotice({ onContinue }: { onContinue: () => unknown }) {
  const { t } = useTranslation();
  return (
    <output className="flex items-center gap-2 text-sm text-muted">
      {t('ui2.threadView.turn.stopped')}
      <span aria-hidden>·</span>
      <Button variant="link" size="sm" className="text-sm" onClick={() => void onContinue()}>
        {t('ui2.threadView.turn.continue')}
      </Button>
    </output>
  );
}
