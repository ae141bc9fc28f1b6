import { useRef } from 'react';
import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { sanitizeFileName } from '#features/summary/export/textDocument.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { t, useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { sampleSummary } from './sampleSummary.ts';

const { title } = sampleSummary;
const moment = { moment: { title }, summary_document: sampleSummary };

async function saveMarkdown() {
  const { summaryMarkdown } = await import('#features/summary/export/summaryMarkdown.ts');
  const { markdownTextFile } = await import('#features/summary/export/textDocument.ts');
  const file = markdownTextFile(title, summaryMarkdown(moment));
  await saveFile(file, file.name);
}

async function saveWord(style: 'classic' | 'clean') {
  const { summaryMarkdown } = await import('#features/summary/export/summaryMarkdown.ts');
  const { markdownWord } = await import('#features/summary/export/word/markdownWord.ts');
  const flowcharts = sampleSummary.sections.filter((section) => section.kind === 'flowchart');
  const file = await markdownWord(summaryMarkdown(moment, 'word'), flowcharts, style);
  await saveFile(file, `${sanitizeFileName(title)}.docx`);
}

const loadImages = () => import('#features/summary/export/image/summaryImage.ts');

const exports: Record<string, (card: HTMLElement) => Promise<void>> = {
  Markdown: saveMarkdown,
  Word: () => saveWord('classic'),
  'Word · 新版': () => saveWord('clean'),
  PNG: async (card) => (await loadImages()).saveSummaryImage(card, title),
  async SVG(card) {
    const { elementSvgBlob } = await loadImages();
    await saveFile(await elementSvgBlob(card, true), `${sanitizeFileName(title)}.svg`);
  },
  async PDF(card) {
    const { elementSvgBlob } = await loadImages();
    const { printSvgAsPdf } = await import('#features/summary/export/print/printSvgAsPdf.ts');
    await printSvgAsPdf(title, await elementSvgBlob(card, true));
  },
};

/** A summary with every file that the client itself makes of one. */
export function SummaryExportsDemo() {
  useTranslation();
  const card = useRef<HTMLDivElement>(null);
  const report = useErrorToast();
  const [busy, run] = useOneAtATime();
  return (
    <div className="grid min-w-0 flex-1 gap-4">
      <div className="flex flex-wrap gap-2">
        {Object.entries(exports).map(([name, save]) => (
          <Button
            key={name}
            variant="secondary"
            size="sm"
            disabled={busy}
            onClick={() =>
              run(() =>
                save(card.current!).catch((failure: unknown) =>
                  report(failure, t('detail.exportFailed')),
                ),
              )
            }
          >
            {name}
          </Button>
        ))}
      </div>
      <div ref={card}>
        <SampleSummaryCard document={sampleSummary} />
      </div>
    </div>
  );
}
