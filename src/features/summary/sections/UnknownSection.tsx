import { useTranslation } from '#i18n/texts.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import type { SummarySection } from '#models/summary/records.ts';

/** Says that there is more than this version of the application can show. */
export function UnknownSection({ section }: { section: SummarySection<'unknown'> }) {
  const { t } = useTranslation();
  return (
    <SummarySectionShell section={section}>
      <p className="text-muted">{t('summary.unknownTemplate', { raw: section.raw_case })}</p>
    </SummarySectionShell>
  );
}
