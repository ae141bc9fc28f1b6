import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { TreeNode } from './tree.ts';

/** A node of the HTML tree into which a Markdown text is converted. */
export interface ElementNode extends TreeNode {
  tagName?: string;
  properties?: Record<string, unknown>;
  children?: ElementNode[];
}

/** A list or table with more items or rows than this is split into several. */
const mostEntries = 40;
const entriesOfPart = 20;

const named =
  (...names: string[]) =>
  ({ tagName = '' }: ElementNode): boolean =>
    names.includes(tagName);

function splitList(list: ElementNode): ElementNode[] {
  const first = Number(list.properties?.start ?? 1);
  return splitIntoChunks(list.children!.filter(named('li')), entriesOfPart).map(
    (children, part) => {
      const start = first + part * entriesOfPart;
      const properties = list.tagName === 'ol' ? { ...list.properties, start } : list.properties;
      return { ...list, properties, children };
    },
  );
}

function splitTable(table: ElementNode, body: ElementNode, rows: ElementNode[]): ElementNode[] {
  return splitIntoChunks(rows, entriesOfPart).map((children) => ({
    ...table,
    children: table.children!.map((child) => (child === body ? { ...body, children } : child)),
  }));
}

/** Splits a long list or table into several short ones. Any other block stays whole. */
export function splitLongBlock(block: ElementNode): ElementNode[] {
  const { children = [] } = block;
  if (named('ul', 'ol')(block)) return children.length > mostEntries ? splitList(block) : [block];
  const body = named('table')(block) ? children.find(named('tbody')) : undefined;
  const rows = body?.children?.filter(named('tr')) ?? [];
  return rows.length > mostEntries ? splitTable(block, body!, rows) : [block];
}

const isBlank = ({ type, value }: ElementNode): boolean => type === 'text' && !value?.trim();

/**
 * Puts all blocks of a text into one element. `WindowedMarkdown` renders this element, and mounts only the blocks near
 * the view.
 */
export const markdownWindowPlugin = () => (root: ElementNode) => {
  const blocks = root.children!.filter((block) => !isBlank(block)).flatMap(splitLongBlock);
  root.children = [
    {
      type: 'element',
      tagName: 'div',
      properties: { dataMarkdownWindow: '' },
      children: blocks,
    },
  ];
};

/** Returns the text of a block, in which quotes are searched for. */
export const textOfBlock = ({ value, children = [] }: ElementNode): string =>
  value ?? children.map(textOfBlock).join('');
