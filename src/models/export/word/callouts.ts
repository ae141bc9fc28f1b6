import {
  AlignmentType,
  BorderStyle,
  type IParagraphOptions,
  Table,
  TableCell,
  TableLayoutType,
  TableRow,
  TextRun,
  WidthType,
} from 'docx';
import type { Blockquote } from 'mdast';
import { t } from '#i18n/texts.ts';
import { plainTextOf } from '../paperMarkdown.ts';
import { type Block, finished } from './block.ts';
import {
  bodyRun,
  contentWidth,
  gap,
  lightRule,
  paragraph,
  type ParagraphFormat,
  spaced,
} from './formats.ts';

export interface Callout {
  label: string;
  color: string;
}

/** The kind of content that a summary puts into each type of callout. */
const callouts: Record<string, { kind: 'decision' | 'question' | 'risk'; color: string }> = {
  '[!TIP]': { kind: 'decision', color: '1A7F37' },
  '[!NOTE]': { kind: 'question', color: '0969DA' },
  '[!WARNING]': { kind: 'risk', color: '9C6500' },
};

/** Returns the callout that is named in the first line of a quote, or undefined for an ordinary quote. */
export function calloutOf({ children: [first] }: Blockquote): Callout | undefined {
  const named = first?.type === 'paragraph' && callouts[plainTextOf(first).trim()];
  return named
    ? { label: t(`labels.contentItemKind.${named.kind}`), color: named.color }
    : undefined;
}

export const calloutLabel = (
  { label, color }: Callout,
  format: ParagraphFormat = {},
): IParagraphOptions =>
  paragraph(
    [new TextRun({ ...bodyRun, text: label, color, bold: true, boldComplexScript: true })],
    format,
    { spacing: spaced(120, 60), keepNext: true },
  );

const width = { size: contentWidth, type: WidthType.DXA };
const noRule = { style: BorderStyle.NONE, size: 0, color: 'FFFFFF' };

/** Returns a box with a thick border at its left, and a gap below. */
export function calloutBox(callout: Callout, body: readonly Block[]): Block[] {
  const cell = new TableCell({
    width,
    margins: { top: 120, bottom: 120, left: 300, right: 120 },
    children: finished([calloutLabel(callout), ...body]),
  });
  const box = new Table({
    width,
    columnWidths: [contentWidth],
    alignment: AlignmentType.LEFT,
    layout: TableLayoutType.FIXED,
    borders: {
      top: lightRule,
      bottom: lightRule,
      right: lightRule,
      left: { style: BorderStyle.SINGLE, size: 18, color: callout.color },
      insideHorizontal: noRule,
      insideVertical: noRule,
    },
    rows: [new TableRow({ children: [cell] })],
  });
  return [box, gap];
}
