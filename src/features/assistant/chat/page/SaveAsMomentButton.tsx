/*
 * Renders the button that saves the active thread as a note, with its state taken from
 * `useSaveAsMoment`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import { useSaveAsMoment } from './useSaveAsMoment.ts';

interface SaveAsMomentButtonProps {
  /** Shows the label beside the icon on wide screens. */
  labelled?: boolean;
}

export function SaveAsMomentButton({ labelled = false }: SaveAsMomentButtonProps) {
  const { t } = useTranslation();
  // `possible` controls the real `disabled` attribute. `waits` sets just `aria-disabled`, which
  // leaves a native button focusable, so that its tooltip can still explain that the answer must
  // end first.
  const { save, saving, waits, possible } = useSaveAsMoment();
  const label = t('assistant.header.saveAsMoment');
  const hint = waits ? t('ui2.threadView.turn.saveAfterGeneration') : label;
  return (
    <Button
      variant="ghost"
      size={labelled ? 'sm' : 'icon-sm'}
      loading={saving}
      disabled={!possible}
      aria-disabled={waits || undefined}
      aria-label={saving ? t('ui2.threadView.turn.saving') : label}
      tooltip={saving ? undefined : hint}
      className="aria-disabled:opacity-45"
      onClick={() => void save()}
    >
      <NotebookPenIcon size={17} />
      {labelled && <span className="max-lg:hidden">{label}</span>}
    </Button>
  );
}
