import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';

interface ChangedSinceNoticeProps {
  onRegenerate: () => Promise<void>;
  disabled?: boolean;
  className: string;
}

/** Says that the transcript was changed after the summary was written, and offers to generate the summary again. */
export function ChangedSinceNotice({ onRegenerate, disabled, className }: ChangedSinceNoticeProps) {
  const { t } = useTranslation();
  const [busy, run] = useOneAtATime();
  return (
    <div
      className={cn(
        'flex flex-wrap items-center gap-x-4 gap-y-2 rounded-md border border-line bg-panel px-3.5 py-2.5 text-sm text-muted',
        className,
      )}
      data-vl-export-hide=""
    >
      <output>{t('detail.transcriptSavedHint')}</output>
      <Button
        variant="secondary"
        size="sm"
        disabled={disabled}
        loading={busy}
        onClick={() => void run(onRegenerate)}
      >
        {t('detail.regenerateSummary')}
      </Button>
    </div>
  );
}
