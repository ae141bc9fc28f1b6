import { summaryHtml } from '#features/summary/export/clipboardSummary.ts';
import { transcriptHtml } from '#features/summary/export/transcriptExport.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { t } from '#i18n/texts.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { areLinesLoading } from './rules/content.ts';

/**
 * Prints the whole summary or transcript. While the transcript is still loading, the browser prints the page as shown.
 */
export function usePrintedMoment(content: 'summary' | 'transcript', detail?: MomentDetail): void {
  usePrintedText(() => {
    if (!detail) return undefined;
    if (content === 'summary') return summaryHtml(detail);
    return areLinesLoading(detail) ? undefined : transcriptHtml(detail, t('detail.transcriptTab'));
  });
}
