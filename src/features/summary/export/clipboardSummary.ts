/*
 * Renders a summary as Markdown once for each copy, then either strips the markup for plain text
 * or converts it to HTML.
 */
import { type SummarizedMoment, summaryMarkdown } from '#models/export/summaryMarkdown.ts';
import { hideEscaped, showEscaped } from '#ui/markdown/escapedSigns.ts';
import { page } from './clipboardText.ts';
import { markdownHtml } from './markdownHtml.ts';

/**
 * Escaped signs are hidden first and shown last, so the replacements between can't mistake an
 * escaped asterisk for bold text or a bullet.
 */
export const summaryPlainText = (detail: SummarizedMoment): string =>
  showEscaped(
    hideEscaped(summaryMarkdown(detail, 'plain'))
      .replace(/```json\n(.*?)```/gs, '$1')
      .replace(/^#{1,6}[^\S\n]+/gm, '')
      .replace(/\*\*(.*?)\*\*/g, '$1')
      .replace(/^[-*][^\S\n]+/gm, '• ')
      // A line break within a table cell.
      .replaceAll('<br>', ' '),
  );

export const summaryHtml = (detail: SummarizedMoment): string =>
  page([markdownHtml(summaryMarkdown(detail, 'plain'))]);
