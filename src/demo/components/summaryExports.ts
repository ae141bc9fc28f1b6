/*
 * Turns the sample summary into downloads, keyed by the label of each format. Markdown and Word
 * are built from the summary data and ignore the card, while PNG, SVG and PDF are drawn from the
 * card element that the caller passes in.
 */
import { markdownTextFile, sanitizeFileName } from '#records/export/textDocument.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { sampleSummary } from './sampleSummary.ts';

const { title } = sampleSummary;
/**
 * The Markdown writer takes a moment with its document, so the title is given in both places.
 */
const moment = { moment: { title }, summary_document: sampleSummary };

async function saveMarkdown() {
  const { summaryMarkdown } = await import('#records/export/summaryMarkdown.ts');
  const file = markdownTextFile(title, summaryMarkdown(moment));
  await saveFile(file, file.name);
}

/**
 * Flowcharts go to the Word writer separately, as sections, besides the Markdown text.
 */
async function saveWord(style: 'classic' | 'clean') {
  const { summaryMarkdown } = await import('#records/export/summaryMarkdown.ts');
  const { markdownWord } = await import('#records/export/word/markdownWord.ts');
  const flowcharts = sampleSummary.sections.filter((section) => section.kind === 'flowchart');
  const file = await markdownWord(summaryMarkdown(moment, 'word'), flowcharts, style);
  await saveFile(file, `${sanitizeFileName(title)}.docx`);
}

const loadImages = () => import('../summaryFiles/image/summaryImage.ts');

/** Every file that the client itself makes of a summary. What makes it loads when it is asked for. */
export const summaryExports: Record<string, (card: HTMLElement) => Promise<void>> = {
  Markdown: saveMarkdown,
  Word: () => saveWord('classic'),
  'Word · 新版': () => saveWord('clean'),
  PNG: async (card) => (await loadImages()).saveSummaryImage(card, title),
  async SVG(card) {
    const { elementSvgBlob } = await loadImages();
    await saveFile(await elementSvgBlob(card, true), `${sanitizeFileName(title)}.svg`);
  },
  // Makes the same SVG as the entry above, then prints it instead of saving it.
  async PDF(card) {
    const { elementSvgBlob } = await loadImages();
    const { printSvgAsPdf } = await import('../summaryFiles/print/printSvgAsPdf.ts');
    await printSvgAsPdf(title, await elementSvgBlob(card, true));
  },
};
