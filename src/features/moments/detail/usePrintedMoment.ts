import { type RefObject, useMemo } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { t } from '#i18n/texts.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { withNewerSummary } from '../store/showSummary.ts';
import { areLinesLoading } from './rules/content.ts';

interface PrintedMoment {
  detail: MomentDetail;
  /** Newest version of the summary that an open editor has saved. The page may still show an older version. */
  newerSummaryRef: RefObject<SummaryDocument | undefined>;
}

const writers = {
  async summary() {
    const { summaryHtml } = await import('#features/summary/export/clipboardSummary.ts');
    return ({ detail, newerSummaryRef: { current } }: PrintedMoment) =>
      summaryHtml(current ? withNewerSummary(detail, current) : detail);
  },
  async transcript() {
    const { transcriptHtml } = await import('#features/summary/export/transcriptExport.ts');
    return ({ detail }: PrintedMoment) => transcriptHtml(detail, t('detail.transcriptTab'));
  },
};

/**
 * Prints the whole summary or transcript. While the transcript is still loading, the browser prints the page as shown.
 */
export function usePrintedMoment(
  content: keyof typeof writers,
  newerSummaryRef: PrintedMoment['newerSummaryRef'],
  detail?: MomentDetail,
): void {
  const isPart = content === 'transcript' && detail && areLinesLoading(detail);
  const whole = isPart ? undefined : detail;
  const printed = useMemo(
    () => whole && { detail: whole, newerSummaryRef },
    [whole, newerSummaryRef],
  );
  usePrintedText(writers[content], printed);
}
