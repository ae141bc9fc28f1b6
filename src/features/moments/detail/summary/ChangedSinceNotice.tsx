import { useTranslation } from '#i18n/texts.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { cn } from '#ui/base/cn.ts';

interface ChangedSinceNoticeProps {
  onRegenerate: () => Promise<void>;
  disabled?: boolean;
  className: string;
}

/** Says that the transcript was changed after the summary was written, and offers to generate the summary again. */
export function ChangedSinceNotice({ onRegenerate, disabled, className }: ChangedSinceNoticeProps) {
  const { t } = useTranslation();
  return (
    <div
      className={cn(
        'flex flex-wrap items-center gap-x-4 gap-y-2 rounded-md border border-line bg-panel px-3.5 py-2.5 text-sm text-muted',
        className,
      )}
      data-vl-export-hide=""
    >
      <output>{t('detail.transcriptSavedHint')}</output>
      <AsyncButton variant="secondary" size="sm" disabled={disabled} onClick={onRegenerate}>
        {t('detail.regenerateSummary')}
      </AsyncButton>
    </div>
  );
}
