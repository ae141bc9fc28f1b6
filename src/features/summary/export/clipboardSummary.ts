import { type SummarizedMoment, summaryMarkdown } from '#models/export/summaryMarkdown.ts';
import { hideEscaped, showEscaped } from '#ui/markdown/escapedSigns.ts';
import { page } from './clipboardText.ts';
import { markdownHtml } from './markdownHtml.ts';

/** A summary for a clipboard that takes words only. */
export const summaryPlainText = (detail: SummarizedMoment): string =>
  showEscaped(
    hideEscaped(summaryMarkdown(detail, 'plain'))
      .replace(/```json\n(.*?)```/gs, '$1')
      .replace(/^#{1,6}[^\S\n]+/gm, '')
      .replace(/\*\*(.*?)\*\*/g, '$1')
      .replace(/^[-*][^\S\n]+/gm, '• ')
      // A new line within the cell of a table.
      .replaceAll('<br>', ' '),
  );

/** A summary for a clipboard that keeps looks. */
export const summaryHtml = (detail: SummarizedMoment): string =>
  page([markdownHtml(summaryMarkdown(detail, 'plain'))]);
