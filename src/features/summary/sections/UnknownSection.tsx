import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';

/** Tells the user that this version of the application can't show the section. */
export function UnknownSection({ section }: { section: SummarySection<'unknown'> }) {
  const { t } = useTranslation();
  return (
    <SummarySectionShell section={section}>
      <p className="text-muted">{t('summary.unknownTemplate', { raw: section.raw_case })}</p>
    </SummarySectionShell>
  );
}
