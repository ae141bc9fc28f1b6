/*
 * Picks the writer for the requested kind of file, after setting the language for all of them.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { shownTexts } from '#i18n/tables.ts';
import { markdownWord } from '#models/export/word/markdownWord.ts';
import type { SummarySection } from '#models/summary/records.ts';
import '../../core/clientTexts.ts';
import { drawFlowchart, renderPdf, renderPng } from './renderDocument.ts';

export interface Paper {
  kind: 'docx' | 'png' | 'pdf';
  markdown: string;
  flowcharts: SummarySection<'flowchart'>[];
  language: LanguageCode;
}

/** Writes a Markdown text as a PDF, a picture or a Word document. */
export async function writePaper({ kind, markdown, flowcharts, language }: Paper) {
  // None of the writers takes the language as an argument. It goes into a shared store, so it must
  // be set before a writer starts.
  shownTexts.setState({ language });
  if (kind === 'pdf') return renderPdf(markdown, flowcharts);
  if (kind === 'png') return renderPng(markdown, flowcharts);
  const file = await markdownWord(markdown, flowcharts, 'classic', drawFlowchart);
  return new Uint8Array(await file.arrayBuffer());
}
