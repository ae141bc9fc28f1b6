import { useTranslation } from '#i18n/texts.ts';

/** Explains that the recording is still running and the summary will change. */
export function LiveSummaryNotice() {
  const { t } = useTranslation();
  return (
    <div className="mb-4">
      <h2 className="text-base font-semibold">{t('record.liveSummary')}</h2>
      <p className="text-sm text-muted">{t('record.liveSummaryHint')}</p>
    </div>
  );
}
