import { untilIdle } from '#base/whenIdle.ts';
import { useEffect } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { t } from '#i18n/texts.ts';
import { linesAwaited } from './rules/content.ts';

const writers = {
  summary: async () => (await import('#features/summary/export/clipboardSummary.ts')).summaryHtml,
  async transcript() {
    const { transcriptHtml } = await import('#features/summary/export/transcriptExport.ts');
    return (detail: MomentDetail) => transcriptHtml(detail, t('detail.transcriptTab'));
  },
};

/** Puts the whole text on paper, where the window shows a part of it and much around it. */
export function usePrintedText(content: keyof typeof writers, detail?: MomentDetail): void {
  useEffect(() => {
    // A transcript of which only the first lines are there is printed as the window shows it.
    if (!detail || (content === 'transcript' && linesAwaited(detail))) return undefined;
    const paper = document.createElement('div');
    paper.className = 'vl-paper';
    const clear = () => paper.remove();
    const leaving = new AbortController();
    const { signal } = leaving;
    // Printing waits for nothing: what writes the text must be there before, but not before the text can be read.
    untilIdle()
      .then(writers[content])
      .then((write) => {
        if (signal.aborted) return;
        const fill = () => {
          paper.innerHTML = write(detail);
          document.body.append(paper);
        };
        window.addEventListener('beforeprint', fill, { signal });
        window.addEventListener('afterprint', clear, { signal });
      })
      .catch(() => {});
    return () => {
      leaving.abort();
      clear();
    };
  }, [content, detail]);
}
