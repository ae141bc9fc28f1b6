import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { t } from '#i18n/texts.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { linesAwaited } from './rules/content.ts';

const writers = {
  summary: async () => (await import('#features/summary/export/clipboardSummary.ts')).summaryHtml,
  async transcript() {
    const { transcriptHtml } = await import('#features/summary/export/transcriptExport.ts');
    return (detail: MomentDetail) => transcriptHtml(detail, t('detail.transcriptTab'));
  },
};

/** Prints the whole summary or transcript. One of which only the first lines are there is printed as the window shows it. */
export function usePrintedMoment(content: keyof typeof writers, detail?: MomentDetail): void {
  const isPart = content === 'transcript' && detail && linesAwaited(detail);
  usePrintedText(writers[content], isPart ? undefined : detail);
}
