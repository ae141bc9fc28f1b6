import type { JSONContent } from '@tiptap/core';
import type { List, ListItem, PhrasingContent, RootContent, Table } from 'mdast';
import type { InlineMode } from './editorExtensions.ts';
import { hasReferences, resolveReferences } from './linkReferences.ts';
import { parseMarkdown, stringifyMarkdown } from './markdownTree.ts';

type Marks = NonNullable<JSONContent['marks']>;

export interface ReadBlock {
  content: JSONContent;
  /** The Markdown source of the block. Undefined if the same source could mean something else in another place. */
  source?: string;
}

const paragraph = (content: JSONContent[] = []): JSONContent => ({ type: 'paragraph', content });

/**
 * Keeps Markdown that the editor doesn't support, such as a footnote, as text. `isUnseen` is set if readers don't see
 * this text.
 */
const asWritten = (text: string, marks: Marks = [], isUnseen = false): JSONContent[] => {
  const attrs = isUnseen ? { unseen: text } : undefined;
  return text ? [{ type: 'text', text, marks: [...marks, { type: 'asWritten', attrs }] }] : [];
};

const markNames = { strong: 'bold', emphasis: 'italic', delete: 'strike' };

/** Adds a mark if the text doesn't have it yet. In Markdown, bold text can contain bold text again. */
const withMark = (marks: Marks, type: string): Marks =>
  marks.some((mark) => mark.type === type) ? marks : [...marks, { type }];

function readInline(node: PhrasingContent, marks: Marks): JSONContent[] {
  switch (node.type) {
    case 'text':
      return node.value ? [{ type: 'text', text: node.value, marks }] : [];
    case 'inlineCode':
      return [{ type: 'text', text: node.value, marks: [...marks, { type: 'code' }] }];
    case 'break':
      return [{ type: 'hardBreak', marks }];
    case 'strong':
    case 'emphasis':
    case 'delete':
      return readText(node.children, withMark(marks, markNames[node.type]));
    case 'link': {
      const attrs = { href: node.url, title: node.title };
      return readText(node.children, [...marks, { type: 'link', attrs }]);
    }
    case 'image': {
      const attrs = { src: node.url, alt: node.alt, title: node.title };
      return [{ type: 'image', attrs, marks }];
    }
    case 'html':
      return asWritten(node.value, marks);
    default:
      return asWritten(stringifyMarkdown(node), marks);
  }
}

const readText = (nodes: PhrasingContent[], marks: Marks = []): JSONContent[] =>
  nodes.flatMap((node) => readInline(node, marks));

const isTask = ({ checked }: ListItem) => typeof checked === 'boolean';

/**
 * Splits a list with tasks and plain items into separate lists. A numbered list stays whole, because the next list
 * would begin with 1 again.
 */
function readList(list: List): JSONContent[] {
  const lists: JSONContent[] = [];
  for (const item of list.children) {
    const type = isTask(item) ? 'taskItem' : 'listItem';
    const attrs = { checked: item.checked, spread: item.spread };
    const read = { type, attrs, content: readBlocks(item.children) };
    const items = lists.at(-1)?.content;
    if (items && (list.ordered || items[0]!.type === type)) items.push(read);
    else
      lists.push({
        type: list.ordered ? 'orderedList' : isTask(item) ? 'taskList' : 'bulletList',
        attrs: { start: list.start ?? 1, spread: list.spread },
        content: [read],
      });
  }
  return lists;
}

function readTable({ children: rows, align }: Table): JSONContent {
  const columns = rows[0]!.children;
  const content = rows.map((row, index) => ({
    type: 'tableRow',
    content: columns.map((_, column) => ({
      type: index === 0 ? 'tableHeader' : 'tableCell',
      attrs: { align: align?.[column] },
      content: [paragraph(readText(row.children[column]?.children ?? []))],
    })),
  }));
  return { type: 'table', content };
}

function readBlock(node: RootContent): JSONContent[] {
  switch (node.type) {
    case 'paragraph':
      return [paragraph(readText(node.children))];
    case 'heading':
      return [{ type: 'heading', attrs: { level: node.depth }, content: readText(node.children) }];
    case 'thematicBreak':
      return [{ type: 'horizontalRule' }];
    case 'blockquote':
      return [{ type: 'blockquote', content: readBlocks(node.children) }];
    case 'code': {
      const language = [node.lang, node.meta].filter(Boolean).join(' ') || null;
      const content = node.value ? [{ type: 'text', text: node.value }] : [];
      return [{ type: 'codeBlock', attrs: { language }, content }];
    }
    case 'list':
      return readList(node);
    case 'table':
      return [readTable(node)];
    case 'html':
      return [paragraph(asWritten(node.value))];
    case 'definition':
      return [paragraph(asWritten(stringifyMarkdown(node), [], true))];
    default:
      return [paragraph(asWritten(stringifyMarkdown(node)))];
  }
}

/** Returns at least an empty paragraph, so that the user can type everywhere. */
function readBlocks(nodes: RootContent[]): JSONContent[] {
  const blocks = nodes.flatMap(readBlock);
  return blocks.length > 0 ? blocks : [paragraph()];
}

const sourceOf = ({ position }: RootContent, text: string): string =>
  text.slice(position!.start.offset, position!.end.offset);

const beginsWithNumber = /^\s*\d+[.)]\s/m;

/** Whether the Markdown source of a block means the same in any other place. */
const isIndependent = (node: RootContent, text: string) =>
  node.position?.start.column === 1 &&
  node.type !== 'code' &&
  !(node.type === 'paragraph' && beginsWithNumber.test(sourceOf(node, text))) &&
  !hasReferences(node);

/** Returns empty paragraphs for additional blank lines between two blocks. */
function emptyParagraphs(before: RootContent | undefined, node: RootContent): ReadBlock[] {
  if (!before) return [];
  const lines = node.position!.start.line - before.position!.end.line - 1;
  return Array.from({ length: Math.max(0, Math.floor((lines - 1) / 2)) }, () => ({
    content: paragraph(),
  }));
}

/**
 * Reads a Markdown text into blocks for the editor. With `inline`, the whole text becomes one paragraph, and a heading
 * is read as plain text.
 */
export function readMarkdownBlocks(text: string, inline?: InlineMode): ReadBlock[] {
  if (inline === 'heading') return [{ content: paragraph(text ? [{ type: 'text', text }] : []) }];
  const root = parseMarkdown(text, inline === 'item');
  const independent = new Set(root.children.filter((node) => isIndependent(node, text)));
  resolveReferences(root);
  if (inline) {
    const lines = root.children.flatMap((node, index) => [
      ...(index > 0 ? [{ type: 'text', text: '\n\n' }] : []),
      ...(readBlock(node)[0]?.content ?? []),
    ]);
    return [{ content: paragraph(lines), source: text }];
  }
  const blocks = root.children.flatMap((node, index, all) => {
    const read = readBlock(node).map((content): ReadBlock => ({ content }));
    if (read.length === 1 && independent.has(node)) read[0]!.source = sourceOf(node, text);
    return [...emptyParagraphs(all[index - 1], node), ...read];
  });
  return blocks.length > 0 ? blocks : [{ content: paragraph() }];
}

export const readDocument = (text: string, inline?: InlineMode): JSONContent => ({
  type: 'doc',
  content: readMarkdownBlocks(text, inline).map(({ content }) => content),
});
