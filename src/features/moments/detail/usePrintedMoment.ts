import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { t } from '#i18n/texts.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { areLinesLoading } from './rules/content.ts';

const writers = {
  async summary() {
    const { summaryHtml } = await import('#features/summary/export/clipboardSummary.ts');
    return summaryHtml;
  },
  async transcript() {
    const { transcriptHtml } = await import('#features/summary/export/transcriptExport.ts');
    return (detail: MomentDetail) => transcriptHtml(detail, t('detail.transcriptTab'));
  },
};

/**
 * Prints the whole summary or transcript. While the transcript is still loading, the browser prints the page as shown.
 */
export function usePrintedMoment(content: keyof typeof writers, detail?: MomentDetail): void {
  const isPart = content === 'transcript' && detail && areLinesLoading(detail);
  usePrintedText(writers[content], isPart ? undefined : detail);
}
