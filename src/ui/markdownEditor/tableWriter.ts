import type { Node } from '@tiptap/pm/model';
import { TableMap } from '@tiptap/pm/tables';
import type { Table } from 'mdast';
import { writeInline } from './inlineWriter.ts';
import type { Hide } from './plainCharacters.ts';

/** A line break where Markdown has no form of its own for it. */
export const lineBreak = '<br>';

/**
 * Converts a table to Markdown nodes. Markdown has no merged cells, so the places that they cover become empty cells.
 */
export function writeTable(table: Node, hide?: Hide): Table {
  const { map, width, height } = TableMap.get(table);
  const written = new Set<number>();
  const writeCell = (cellIndex: number) => {
    const position = map[cellIndex]!;
    const cell = written.has(position) ? undefined : table.nodeAt(position);
    written.add(position);
    const lines = cell?.type.spec.tableRole === 'row' ? [] : (cell?.children ?? []);
    return {
      type: 'tableCell' as const,
      children: lines.flatMap((line, index) => [
        ...(index > 0 ? [{ type: 'verbatim' as const, value: lineBreak }] : []),
        ...writeInline(line, lineBreak, hide),
      ]),
    };
  };
  const columns = Array.from({ length: width }, (_, column) => column);
  const children = Array.from({ length: height }, (_, row) => ({
    type: 'tableRow' as const,
    children: columns.map((column) => writeCell(row * width + column)),
  }));
  const align = columns.map((column) => table.nodeAt(map[column]!)?.attrs.align);
  return { type: 'table', align, children };
}
