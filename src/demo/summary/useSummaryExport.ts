/*
 * Exports the displayed summary as clipboard text or as a file, and tells the user about the
 * result. A start goes through the one-at-a-time guard to `write`, which waits for the complete
 * rendering, runs the writer for the chosen kind and shows a toast. Word and Markdown files are
 * created from the data in `view`, whereas copying, images, SVG and PDF use the element on the
 * page.
 */
import { type RefObject, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { summaryMarkdown } from '#models/export/summaryMarkdown.ts';
import { markdownTextFile, sanitizeFileName } from '#models/export/textDocument.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { liveBlocksMarkdown } from './liveBlocksMarkdown.ts';

export type ExportKind = 'copy' | 'word' | 'word2' | 'markdown' | 'image' | 'pdf' | 'svg';

export interface ExportedView {
  title: string;
  /** Set for a live summary. */
  blocks?: readonly LiveSummaryBlock[];
  /**
   * Read only if `blocks` is not set. A missing list counts as empty.
   */
  sections?: readonly SummarySection[];
}

/**
 * Blocks take precedence over sections, and then `mode` has no effect. Even an empty block list
 * selects this path and gives just the title line.
 */
function textOf({ title, blocks, sections = [] }: ExportedView, mode: 'markdown' | 'word') {
  if (blocks) return `# ${title}\n\n${liveBlocksMarkdown(blocks)}\n`;
  const document = {
    document_id: 'demo',
    revision: 1,
    title,
    language: '',
    sections: [...sections],
  };
  return summaryMarkdown({ moment: { title }, summary_document: document }, mode);
}

/**
 * Flowcharts are also passed separately from the text; a live summary without sections gives an
 * empty list. The suffix follows the cleaned title, so that the two styles get different file
 * names.
 */
async function saveWord(view: ExportedView, style: 'classic' | 'clean', suffix = '') {
  const { markdownWord } = await import('#models/export/word/markdownWord.ts');
  const flowcharts = (view.sections ?? []).filter((section) => section.kind === 'flowchart');
  const file = await markdownWord(textOf(view, 'word'), flowcharts, style);
  await saveFile(file, `${sanitizeFileName(view.title)}${suffix}.docx`);
}

async function saveMarkdown(view: ExportedView) {
  const file = markdownTextFile(view.title, textOf(view, 'markdown'));
  await saveFile(file, file.name);
}

/** Waits until a long summary is rendered completely, because it is rendered in steps. */
async function untilDrawn(shown: HTMLElement): Promise<void> {
  // Checks for unfinished parts about every 50 ms. The check for a removed element ends the wait
  // with an error, since such an element might keep its marker and the loop would never end.
  while (shown.querySelector('[data-not-drawn]')) {
    if (!shown.isConnected) throw new Error('The summary is not shown any more');
    await abortableDelay(50);
  }
}

const loadImages = () => import('../summaryFiles/image/summaryImage.ts');

/** The functions that create the exports. Most of their code is loaded at the first use. */
const writers: Record<ExportKind, (view: ExportedView, shown: HTMLElement) => Promise<void>> = {
  // `innerText` contains only what is on the page, so a copy made before the rendering is complete
  // would lack the later sections.
  copy: (_, shown) => copyText(shown.innerText),
  word: (view) => saveWord(view, 'classic'),
  word2: (view) => saveWord(view, 'clean', '（新版）'),
  markdown: saveMarkdown,
  image: async ({ title }, shown) => (await loadImages()).saveSummaryImage(shown, title),
  async svg({ title }, shown) {
    const { elementSvgBlob } = await loadImages();
    await saveFile(await elementSvgBlob(shown, true), `${sanitizeFileName(title)}.svg`);
  },
  async pdf({ title }, shown) {
    // PDF takes the same branded SVG as the SVG export, but passes it to the print function
    // instead of saving it.
    const { elementSvgBlob } = await loadImages();
    const { printSvgAsPdf } = await import('../summaryFiles/print/printSvgAsPdf.ts');
    await printSvgAsPdf(title, await elementSvgBlob(shown, true));
  },
};

/** The messages after an export. There is none for PDF, because the print dialog opens instead. */
const successMessages = {
  copy: 'detail.fullCopied',
  word: 'detail.wordExported',
  word2: 'detail.wordExported',
  markdown: 'detail.markdownExported',
  image: 'detail.imageExported',
  svg: 'detail.imageExported',
  pdf: undefined,
} as const;

/** Exports the summary in `area`. Only one export runs at a time. */
export function useSummaryExport(area: RefObject<HTMLElement | null>, view?: ExportedView) {
  const { t } = useTranslation();
  const showToast = useToast();
  const report = useErrorToast();
  const [, runAlone] = useOneAtATime();
  const [busy, setBusy] = useState<ExportKind>();

  async function write(kind: ExportKind): Promise<void> {
    // Without an element or a view, the start ends silently, before `busy` is set.
    if (!area.current || !view) return;
    setBusy(kind);
    try {
      await untilDrawn(area.current);
      await writers[kind](view, area.current);
      const messageKey = successMessages[kind];
      if (messageKey) showToast(t(messageKey), 'success');
    } catch (failure) {
      console.error('[summary-demo] Export failed', failure);
      report(failure, { message: t('detail.exportFailed') });
    } finally {
      // This also runs after a failure, so the controls can't stay busy.
      setBusy(undefined);
    }
  }
  // The promise can be discarded because `write` reports export failures itself.
  return { busy, start: (kind: ExportKind) => void runAlone(() => write(kind)) };
}
