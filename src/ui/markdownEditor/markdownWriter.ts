import type { Node } from '@tiptap/pm/model';
import type { BlockContent, List, ListItem, RootContent } from 'mdast';
import { readDocument } from './documentReader.ts';
import type { InlineMode } from './editorExtensions.ts';
import { writeInline } from './inlineWriter.ts';
import { stringifyMarkdown } from './markdownTree.ts';
import {
  type Hide,
  hideHarmless,
  hideInStatement,
  hideSpecial,
  showHidden,
} from './plainCharacters.ts';
import { lineBreak, writeTable } from './tableWriter.ts';

const paragraphBreak = '  \n';

/**
 * Whether a paragraph contains only line breaks. Such a paragraph is written as "<br>", because Markdown has no other
 * form for an empty paragraph.
 */
const isLeftEmpty = ({ children }: Node) =>
  children.length > 0 && children.every(({ type }) => type.name === 'hardBreak');

const writeItem = (item: Node, hide?: Hide): ListItem => ({
  type: 'listItem',
  checked: item.type.name === 'taskItem' ? item.attrs.checked : null,
  spread: item.attrs.spread,
  children: writeBlocks(item.children, hide) as BlockContent[],
});

/** Whether a task has no text yet. Such a task isn't saved, because its checkbox would be read as text. */
const isEmptyTask = ({ type, textContent, firstChild }: Node) =>
  type.name === 'taskItem' && !textContent.trim() && firstChild!.childCount === 0;

const writeList = (list: Node, hide?: Hide): List => ({
  type: 'list',
  ordered: list.type.name === 'orderedList',
  start: list.attrs.start,
  spread: list.attrs.spread,
  children: list.children.filter((item) => !isEmptyTask(item)).map((item) => writeItem(item, hide)),
});

function writeBlock(node: Node, hide?: Hide): RootContent {
  switch (node.type.name) {
    case 'heading':
      return {
        type: 'heading',
        depth: node.attrs.level,
        children: writeInline(node, undefined, hide),
      };
    case 'horizontalRule':
      return { type: 'thematicBreak' };
    case 'blockquote':
      return {
        type: 'blockquote',
        children: writeBlocks(node.children, hide) as BlockContent[],
      };
    case 'codeBlock': {
      const [, lang, meta] = /^(\S*)\s*(.*)$/s.exec(node.attrs.language ?? '')!;
      return { type: 'code', lang, meta, value: node.textContent };
    }
    case 'bulletList':
    case 'taskList':
    case 'orderedList':
      return writeList(node, hide);
    case 'table':
      return writeTable(node, hide);
    default:
      if (isLeftEmpty(node)) return { type: 'html', value: lineBreak };
      return { type: 'paragraph', children: writeInline(node, paragraphBreak, hide) };
  }
}

const isTaskList = ({ type }: Node) => type.name === 'taskList';

const isEmpty = (block: RootContent) =>
  (block.type === 'paragraph' || block.type === 'list') && block.children.length === 0;

function writeBlocks(nodes: readonly Node[], hide?: Hide): RootContent[] {
  const written: RootContent[] = [];
  nodes.forEach((node, index) => {
    const block = writeBlock(node, hide);
    const before = written.at(-1);
    const isOther = index > 0 && isTaskList(node) !== isTaskList(nodes[index - 1]!);
    // In Markdown, neighbouring tasks and plain items are one list.
    if (
      isOther &&
      block.type === 'list' &&
      before?.type === 'list' &&
      !block.ordered &&
      !before.ordered
    )
      before.children.push(...block.children);
    else if (!isEmpty(block)) written.push(block);
  });
  return written;
}

const write = (nodes: readonly Node[], hide?: Hide): string =>
  stringifyMarkdown({ type: 'root', children: writeBlocks(nodes, hide) });

/** Writes blocks without escapes, for use as plain text. */
export const writePlainly = (nodes: readonly Node[]): string =>
  showHidden(write(nodes, hideSpecial));

/**
 * Writes neighbouring blocks with as few escapes as possible. If the text would then be read differently, all escapes
 * are written.
 */
export function writeMarkdown(nodes: readonly Node[], inline?: InlineMode): string {
  const exact = write(nodes);
  const text = showHidden(write(nodes, inline ? hideInStatement : hideHarmless));
  if (text === exact) return exact;
  const { schema } = nodes[0]!.type;
  const read = schema.nodeFromJSON(readDocument(text, inline));
  return write(read.children) === exact ? text : exact;
}
