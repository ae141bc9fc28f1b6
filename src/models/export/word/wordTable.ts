/*
 * Builds a Word table from a Markdown table. The plain texts of the cells come first, because they
 * decide the column widths and the direction of the table. The cells are then written with their
 * inline formatting at these fixed widths. The first row is the header: it is shaded, bold and
 * repeated on each page that the table reaches.
 */
import {
  HeightRule,
  Paragraph,
  Table,
  TableCell,
  TableLayoutType,
  TableRow,
  VerticalAlign,
  WidthType,
} from 'docx';
import type { AlignType, Table as WrittenTable, TableCell as WrittenCell } from 'mdast';
import { clamp } from '#base/clamp.ts';
import { plainTextOf } from '../paperMarkdown.ts';
import { bodyRun, fill, isRightToLeft, lightRule, spaced } from './formats.ts';
import { writtenParagraph } from './inlineRuns.ts';

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** Estimates the width of a text. Chinese, Japanese and Korean characters are about twice as wide as others. */
const textWidth = (text: string): number =>
  360 + sum([...text].map((character) => (character.codePointAt(0)! > 255 ? 200 : 110)));

/** Returns the widths of the columns, which depend on their longest texts and on the width of the page. */
export function columnWidths(rows: readonly (readonly string[])[]): number[] {
  // The first row sets the number of columns, so `rows` must not be empty. A missing cell counts
  // as an empty text.
  const textWidths = rows[0]!.map((_, column) =>
    clamp(Math.max(...rows.map((cells) => textWidth(cells[column] ?? ''))), 1200, 5200),
  );
  const total = sum(textWidths);
  // The upper limit stays below the width between the page margins, which is 9638.
  const available = clamp(total, 5400, 8640);
  const widths = textWidths.map((width) => Math.floor((width / total) * available));
  // The last column takes what rounding down left over, so the sum is exact. Widths of 5200, 5200
  // and 1200 add up to 11600 and shrink to 3873, 3873 and 894, which is 8640 in total.
  return [...widths.slice(0, -1), available - sum(widths.slice(0, -1))];
}

export function wordTable({ children: rows, align }: WrittenTable): Table {
  const texts = rows.map((row) => row.children.map(plainTextOf));
  const widths = columnWidths(texts);
  return new Table({
    width: { size: sum(widths), type: WidthType.DXA },
    columnWidths: widths,
    layout: TableLayoutType.FIXED,
    visuallyRightToLeft: isRightToLeft(texts[0]!.join(' ')),
    borders: {
      top: lightRule,
      bottom: lightRule,
      left: lightRule,
      right: lightRule,
      insideHorizontal: lightRule,
      insideVertical: lightRule,
    },
    rows: rows.map(
      ({ children: cells }, row) =>
        new TableRow({
          tableHeader: row === 0,
          cantSplit: true,
          height: { value: 480, rule: HeightRule.ATLEAST },
          children: cells.map((cell, column) =>
            tableCell(cell, widths[column]!, row === 0, align?.[column]),
          ),
        }),
    ),
  });
}

function tableCell(cell: WrittenCell, width: number, isHeader: boolean, align?: AlignType) {
  // The smaller size must come after `bodyRun` to replace its size of 22.
  const run = { ...bodyRun, size: 20, ...(isHeader && { bold: true, boldComplexScript: true }) };
  // Without an alignment in the Markdown, none is set, and the script of the text decides the
  // side.
  const text = writtenParagraph(cell, run, {
    alignment: align ?? undefined,
    spacing: spaced(100, 100, 300),
  });
  return new TableCell({
    width: { size: width, type: WidthType.DXA },
    verticalAlign: VerticalAlign.CENTER,
    margins: { top: 100, bottom: 100, left: 120, right: 120 },
    shading: isHeader ? fill('EAF1F7') : undefined,
    children: [new Paragraph(text)],
  });
}
