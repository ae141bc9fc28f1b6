import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { useSaveAsMoment } from './useSaveAsMoment.ts';

/** Keeps the thread as a moment. */
export function SaveAsMomentButton({ workspace }: { workspace: ChatWorkspace }) {
  const { t } = useTranslation();
  const { save, saving, waits, possible } = useSaveAsMoment(workspace);
  const label = t('assistant.header.saveAsMoment');
  const hint = waits ? t('ui2.threadView.turn.saveAfterGeneration') : label;
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      loading={saving}
      disabled={!possible}
      aria-disabled={waits || undefined}
      aria-label={saving ? t('ui2.threadView.turn.saving') : label}
      tooltip={saving ? undefined : hint}
      className="aria-disabled:opacity-45"
      onClick={() => void save()}
    >
      <NotebookPenIcon size={17} />
    </Button>
  );
}
