import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';

interface ConflictReloadProps {
  disabled: boolean;
  onReload: () => void;
}

/**
 * Shown in a form that could not be saved because somebody else has changed the same data. Offers to load the new
 * version.
 */
export function ConflictReload({ disabled, onReload }: ConflictReloadProps) {
  const { t } = useTranslation();
  return (
    <output className="flex flex-wrap items-center gap-x-3 gap-y-2 rounded-md bg-surface px-3 py-2 text-sm">
      <AlertIcon size={15} className="shrink-0 text-muted" />
      <span className="min-w-0 flex-1 basis-[10rem]">{t('conference.manage.conflict')}</span>
      <Button variant="outline" size="sm" disabled={disabled} onClick={onReload}>
        {t('conference.manage.conflictReload')}
      </Button>
    </output>
  );
}
